#pragma once

#include "Platform/values/Currency.h"

#include <QDateTime>

// Kind is the stock that was asked: 0 free sale, 1 the fund's, 2 consignment.

// A customer has asked for an article that was not there; the next order will know.
void LogDenial(int ArticleID, int Kind, const QDateTime& When);

// Of the newest lot, with the corrections of its price; 0 without a lot. Free sale includes consignment.
Currency GetLastBuyPrice(int ArticleID, int Kind);
