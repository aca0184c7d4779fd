#pragma once

#include "Platform/values/Currency.h"

#include <QDate>

// Pfizer's older card programme. Its products are known by the barcodes of our articles; sales with its cards
// come only from earlier versions.

void UpdateOlderProducts(); // while a report is due, that goes first
void ReportOlderDiscounts(QDate First, QDate Last);
Currency OlderDiscounts(QDate First, QDate Last);

// The article gets the product's code as one of its barcodes, and any other one loses it. False when the user
// kept the barcodes that it has.
bool LinkOlderProduct(const QString& Code, int ArticleID);
