#pragma once

#include "Platform/values/Currency.h"

#include <QDateTime>

// What the manager can look up afterwards. Called inside the unit of work that makes the change, an entry
// stands and falls with it.

void LogDeletedItem(int UserID, int DocumentNo, const QString& DocumentTypeName, const QDateTime& Deleted,
                    const QDateTime& DocumentDate, const QString& ArticleName, int Quantity,
                    const QString& MeasureName, Currency TotalSalePrice);

// Somebody has switched a sale's mark "receipt printed" by hand.
void LogTicketPrintedChange(int UserID, int SaleID, int DocumentNo, const QDateTime& SaleDate, Currency Total,
                            const QString& Note, bool IsRetail, bool ChangedTo);
