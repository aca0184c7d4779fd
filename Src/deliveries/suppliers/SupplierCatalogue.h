#pragma once

#include "Src/core/documents/DeliveryKind.h"

#include <QDateTime>

// What suppliers offer: the catalogues of their ordering services, and the chain's list with its promotions.
// Functions that write are a unit of work of their own, or join the caller's.

QDateTime GetWSOrderLastNomUpdateDate(int SupplierID); // invalid when the catalogue was never fetched
void SetWSOrderLastNomUpdateDate(int SupplierID, const QDateTime& Moment);
bool IsSupplierNomenclatureUpdateDue(int SupplierID); // for a supplier with an ordering service

// Makes the catalogue that the supplier's service has sent his price list.
void CopySupplierArticlesToPriceList(int SupplierID);

// Makes any goods a supplier's price list. Goods is a query with the parameter
// ID that gives NAME, PRICE, DISCOUNT, PRICE_WITH_DISCOUNT, SUPPLIER_CODE, the
// three prices of the fund, NZOK_CODE and PRODUCER_NAME, in this order.
void ReplacePriceList(int SupplierID, const QString& Goods);

// For the hint of an order window; empty for an article without
// promotions. Goods for the fund have their own promotions.
QString FormatChainArticlePromotions(int ChainArticleID, TDeliveryKind Store);
