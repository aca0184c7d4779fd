#pragma once

#include "Platform/values/Currency.h"

#include <optional>

// What can be sold of an article: its lots that are neither held back nor of a blocked parcel, in atomic
// units.

// For what goods were delivered; DEL_TYPE_ID is one more. Stock for free sale includes that on consignment.
enum TDeliveryKind { dkFreeSale, dkNZOK, dkConsignment };

int GetArticleQuantityLeft(int ArticleID, TDeliveryKind Kind, bool AllKinds = false);
std::optional<int> GetArticleQuantityLeftVar(int ArticleID,
                                             TDeliveryKind Kind); // nothing when it has no such lot
int GetDeliveryItemQuantityLeft(int DeliveryItemID);

// Over the lots that have something left, each counted once; 0 when there is none.
Currency GetArticleAvgSalePrice(int ArticleID, TDeliveryKind Kind);
