#pragma once

#include "Src/orders/lines/SupplierOrder.h"

// The file from which a workstation's unfinished supplier order is resumed.
QString OrderRecoverFile();
void WriteOrderTo(const QString& FileName, const TSupplierOrder& Order);
bool IsKeptOrderStored(const QString& FileName); // the workstation may have died just after that
// Raises, and leaves the order as it was, when the file is damaged.
void ReadOrderFrom(const QString& FileName, TSupplierOrder& Order);
