#pragma once

#include "Src/orders/internet/InternetOrder.h"

// The file in which an unfinished order waits for its window to be opened again; each kind of window has one
// of its own, and others beside it (Src/core/files/KeptWork.h). While an order is being sent, it names what
// is under way.

QString KeptOrderFile(const QString& WindowName = "AutoOrder");

// Deletes the file when there is nothing to keep.
void KeepOrder(const TInternetOrder& Order, const QString& FileName);

// With today's prices, promotions and stock. Raises for a damaged file.
void ReadKeptOrder(const QString& FileName, TInternetOrder& Order);
