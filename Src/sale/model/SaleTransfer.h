#pragma once

#include "Platform/values/Currency.h"
#include "Src/verification/packs/EMVSInfo.h"

#include <QList>

// What a lot of another document, such as an issue protocol, brings into a sale. Prices are of a pack.
struct TDocumentToSaleTransferItemInfo {
    int DeliveryItemID = -1;
    int Quantity = -1;
    int ArticleID = -1;
    Currency SalePrice = {};
    Currency BuyPrice = {};
    Currency SupplierUnitPrice = {}; // without VAT
    double VAT = 20;
    QList<TEMVSPackInfo> Packs =
        {}; // packs of its article, which are given out already, with what was asked about them
};

struct TDocumentToSaleTransferInfo {
    int CustomerID = -1;
    QList<TDocumentToSaleTransferItemInfo> Items;
};
