#pragma once

#include "Platform/values/Currency.h"
#include "Src/core/documents/DeliveryKind.h"

#include <QString>

// What earlier deliveries say about an article, without loading any document.

QString DeliveryTypeName(int StoreID);

// Of the newest lot before this one that had a price; 0 when there is none. Free sale includes consignment.
Currency GetPreviousSupplierPriceWithVAT(int ArticleID, int DeliveryItemID, TDeliveryKind Store);
Currency GetPreviousBuyPrice(int ArticleID, int DeliveryItemID, TDeliveryKind Store);

Currency GetLastNZOKDeliverySalePrice(int ArticleID);
double GetArticleLastDeliverySalePrice(int ArticleID, TDeliveryKind Store); // as GetArticleLastDeliveryPrices

int GetDeliveryItemDelType(int DeliveryItemID); // 0 when there is no such lot

// Another delivery with the supplier's invoice, in words; empty when there is none.
QString DescribeDeliveryWithInvoice(const QString& InvoiceNo, int SupplierID);

// Told that there is one, does the user want to go on? On workstations where it isn't asked he can't.
bool ConfirmDuplicateDeliveryInvoice(const QString& InvoiceNo, int SupplierID);
