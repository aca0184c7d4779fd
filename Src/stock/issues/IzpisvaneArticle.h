#pragma once

#include "Platform/values/Currency.h"
#include "Src/nomenclatures/articles/ArticleMeasures.h"
#include "Src/verification/packs/EMVSInfo.h"

#include <QDateTime>

// What an issue document takes from one lot. Quantities are atomic units, prices those of a pack.
struct TIzpisvaneArticleItem {
    int DeliveryItemID = -1;
    QString ParcelNo;
    QDate ExpiryDate;
    QString SupplierName;
    Currency BuyPrice;  // with the supplier's corrections up to the document's day
    Currency SalePrice; // as on the day of the document, once that is stored
    Currency SupplierUnitPrice;
    bool IsSalable = true; // neither blocked nor held back

    int QuantityLeft = 0;   // in the lot when it was read
    int StoredQuantity = 0; // the quantity in the stored document
    int GivenQuantity = 0;

    int QuantityToTake() const { return GivenQuantity - StoredQuantity; } // below 0 when goods go back
    int Available() const { return QuantityLeft + StoredQuantity; }
};

using TIssuedLots = std::vector<TIzpisvaneArticleItem>;

// An article of an issue document, with its lots and scanned packs. When nothing of it is given any more, it
// stays in the document until that is saved.
struct TIzpisvaneArticle {
    explicit TIzpisvaneArticle(int ArticleID); // raises when there is no such article

    int ArticleID;
    QString ArticleName;
    QString NZOKCode;
    double VAT = 0;
    bool IsEMVSProduct = false;
    TArticleMeasures Measures;

    TIssuedLots Items;
    TEMVSInvCorItemInfo EMVSInfo;

    TArticleMeasure AtomicMeasure() const;
    TArticleMeasure PackMeasure() const;
    int PackFactor() const { return AtomicMeasure().Factor; }
    QString QuantityText(int Quantity) const; // "2/5"

    int GivenQuantity() const;
    bool IsStored() const;
    bool IsChanged() const; // saving the article moves stock
    void Remove();

    Currency TotalBuyPrice() const { return TotalAt(&TIzpisvaneArticleItem::BuyPrice); }
    Currency TotalSalePrice() const { return TotalAt(&TIzpisvaneArticleItem::SalePrice); }
    Currency TotalBuyPriceNoVAT() const; // in whole stotinki, like the two above
    int EMVSPacksNeeded() const;         // in each lot a broken pack counts as one

private:
    Currency TotalAt(Currency TIzpisvaneArticleItem::*Price) const;
};
