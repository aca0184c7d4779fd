#pragma once

#include "Platform/values/Currency.h"
#include "Src/core/documents/DeliveryKind.h"

#include <QString>

// What earlier deliveries tell of an article, without loading any document.

QString DeliveryTypeName(int StoreID);

// The price of the newest lot before this one that had any;
// 0 when there is none. Free sale includes consignment.
Currency GetPreviousSupplierPriceWithVAT(int ArticleID, int DeliveryItemID, TDeliveryKind Store);
Currency GetPreviousBuyPrice(int ArticleID, int DeliveryItemID, TDeliveryKind Store);

Currency GetLastNZOKDeliverySalePrice(int ArticleID);
// The same price as from GetArticleLastDeliveryPrices.
double GetArticleLastDeliverySalePrice(int ArticleID, TDeliveryKind Store);

int GetDeliveryItemDelType(int DeliveryItemID); // 0 when there is no such lot

// Names another delivery with the same invoice of the supplier; empty when there is none.
QString DescribeDeliveryWithInvoice(const QString& InvoiceNo, int SupplierID);

// Tells the user of such a delivery, and asks whether to go on.
// On workstations where that isn't asked, it answers false.
bool ConfirmDuplicateDeliveryInvoice(const QString& InvoiceNo, int SupplierID);
