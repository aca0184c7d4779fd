#pragma once

#include "Platform/values/Currency.h"

#include <QDateTime>

// Pfizer's older card programme. Its products are known by the barcodes of our articles; sales with its cards
// come only from earlier versions.

// Sends a report first when one is due. While another workstation updates, this raises in the window of the
// products and does nothing elsewhere.
void UpdateOlderProducts(bool IsInWindow);
void ReportOlderDiscounts(const QDateTime& Start, const QDateTime& End);
Currency OlderDiscounts(QDate First, QDate Last);

// The article gets the product's code as one of its barcodes, and any other article loses that code. False
// when the user kept the barcodes that it has.
bool LinkOlderProduct(const QString& Code, int ArticleID);
