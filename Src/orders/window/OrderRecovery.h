#pragma once

#include "Src/orders/lines/SupplierOrder.h"

// The file from which a workstation's unfinished supplier order is resumed.
QString OrderRecoverFile();
void WriteOrderTo(const QString& FileName, const TSupplierOrder& Order);
// The order may have been stored just before the workstation died.
bool IsKeptOrderStored(const QString& FileName);
// Raises, and leaves the order as it was, when the file is damaged.
void ReadOrderFrom(const QString& FileName, TSupplierOrder& Order);
