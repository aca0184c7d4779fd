#pragma once

#include "Platform/values/Currency.h"
#include "Src/core/documents/DeliveryKind.h"

#include <QString>

#include <optional>

// What can be sold of an article: its lots that are neither held back nor of a blocked batch, in atomic
// units. Stock for free sale includes that on consignment.

int GetArticleQuantityLeft(int ArticleID, TDeliveryKind Kind, bool AllKinds = false);
QString HeldBackNote(int ArticleID, TDeliveryKind Kind); // what is in stock but may not be sold, and why
int GetDeliveryItemQuantityLeft(int DeliveryItemID);
int GetLotPresent(int DeliveryItemID);      // the quantity that a count would find of the lot
int GetLotQuantityLeft(int DeliveryItemID); // counts blocked lots, too, and those not for sale

// The average over the lots that have something left, each counted once. 0 when there are none.
Currency GetArticleAvgSalePrice(int ArticleID, TDeliveryKind Kind);
Currency GetArticleMaxSalePrice(int ArticleID, TDeliveryKind Kind);
