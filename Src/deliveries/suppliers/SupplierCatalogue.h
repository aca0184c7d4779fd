#pragma once

#include "Src/core/documents/DeliveryKind.h"

#include <QDateTime>

// What suppliers offer: the catalogues of their ordering services, and the chain's list with its promotions.
// What writes is a unit of work of its own, or joins the caller's.

QDateTime GetWSOrderLastNomUpdateDate(int SupplierID); // invalid when it was never fetched
void SetWSOrderLastNomUpdateDate(int SupplierID, const QDateTime& Moment);
bool IsSupplierNomenclatureUpdateDue(int SupplierID); // of one with an ordering service

// The catalogue that his service has sent becomes the supplier's price list.
void CopySupplierArticlesToPriceList(int SupplierID);

// The same with any goods: a query of :ID that gives NAME, PRICE, DISCOUNT, PRICE_WITH_DISCOUNT,
// SUPPLIER_CODE, the three prices of the fund, NZOK_CODE and PRODUCER_NAME, in this order.
void ReplacePriceList(int SupplierID, const QString& Goods);

// For the hint of an order window; empty for an article without promotions. The fund's goods have their own.
QString FormatChainArticlePromotions(int ChainArticleID, TDeliveryKind Store);
