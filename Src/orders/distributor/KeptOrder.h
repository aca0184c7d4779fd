#pragma once

#include "Src/orders/internet/InternetOrder.h"

// The file in which an unfinished order waits for its window to be opened again; each kind of window has one
// of its own, and others beside it (Src/core/files/KeptWork.h). While an order is being sent, the file names
// what is under way.

QString KeptOrderFile(const QString& WindowName = "AutoOrder");

// Deletes the file when there is nothing to keep.
void KeepOrder(const TInternetOrder& Order, const QString& FileName);

// Reads an order, and gives it today's prices, promotions and stock. Raises when the file is damaged.
void ReadKeptOrder(const QString& FileName, TInternetOrder& Order);
