#pragma once

#include "Platform/values/Currency.h"

#include <QString>

// What earlier deliveries say about an article, without loading any document. The types of deliveries are
// 1 free sale, 2 the health fund, 3 consignment; Kind 0 asks for free sale and consignment together, 1 for
// the fund.

QString DeliveryTypeName(int Type);

// Of the newest lot before this one that had a price; 0 when there is none.
Currency GetPreviousSupplierPriceWithVAT(int ArticleID, int DeliveryItemID, int Kind);
Currency GetPreviousBuyPrice(int ArticleID, int DeliveryItemID, int Kind);

Currency GetLastNZOKDeliverySalePrice(int ArticleID);
double GetArticleLastDeliverySalePrice(int ArticleID, int Type); // 3: free sale and consignment

int GetDeliveryItemDelType(int DeliveryItemID); // 0 when there is no such lot

// Another delivery with the supplier's invoice, in words; empty when there is none.
QString DescribeDeliveryWithInvoice(const QString& InvoiceNo, int SupplierID);

// Told that there is one, does the user want to go on? On workstations where it isn't asked he can't.
bool ConfirmDuplicateDeliveryInvoice(const QString& InvoiceNo, int SupplierID);
