#pragma once

#include "Src/orders/lines/SupplierOrder.h"

// The file from which a workstation's unfinished supplier order is resumed.
QString OrderRecoverFile();
void WriteOrderTo(const QString& FileName, const TSupplierOrder& Order);
bool IsKeptOrderStored(const QString& FileName); // it was, just before the workstation died
void ReadOrderFrom(const QString& FileName, TSupplierOrder& Order); // raises, and leaves the order as it was
