#pragma once

#include "Platform/values/Currency.h"

#include <QDateTime>

// Pfizer's older card programme. Its products are known by the barcodes of our articles; sales with its cards
// come only from earlier versions.

// While a report is due, that goes first. From elsewhere than the window of the products, an update that runs
// on another workstation is left alone in silence.
void UpdateOlderProducts(bool IsInWindow);
void ReportOlderDiscounts(const QDateTime& Start, const QDateTime& End);
Currency OlderDiscounts(QDate First, QDate Last);

// The article gets the product's code as one of its barcodes, and any other one loses it. False when the user
// kept the barcodes that it has.
bool LinkOlderProduct(const QString& Code, int ArticleID);
