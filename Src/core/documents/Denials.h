#pragma once

#include "Platform/values/Currency.h"
#include "Src/core/documents/DeliveryKind.h"

#include <QDateTime>

// A customer has asked for an article that was not there; the next order will know.
void LogDenial(int ArticleID, TDeliveryKind Store, const QDateTime& When);

// The price of the newest lot, with its corrections; 0 without a lot. Free sale includes consignment.
Currency GetLastBuyPrice(int ArticleID, TDeliveryKind Store);
