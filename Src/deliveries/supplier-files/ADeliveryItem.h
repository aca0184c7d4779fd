#pragma once

#include "Library/DVObjectDataSet/ObjectList.h"
#include "Src/deliveries/document/DeliveryItem.h"
#include "Src/deliveries/prices/AutomaticPricing.h"
#include "Src/nomenclatures/articles/Article.h"

// What another pharmacy of the chain calls the article, and how that pharmacy counts it.
struct TSourceArticle {
    int ID = -1;
    int GroupID = -1;
    int ProducerID = -1;
    int ShelfID = -1;
    int AtomicFactor = 0;
    int Quantity = 0; // in the other pharmacy's smallest units
    QString AtomicMeasureName;
    QString LatinName;
    bool IsRounded = false; // the line's quantity was rounded up from this one
};

// A line of a supplier's file. Until it becomes a lot, what it inherits counts as the file does:
//
//                       | from a supplier                      | from another pharmacy of the chain
//   QUANTITY            | 0: FileQuantity counts               | in the smallest units of this pharmacy
//   SUPPLIER_UNIT_PRICE | for the supplier's measure           | for a pack
//   BUY_PRICE           | for the supplier's measure, no VAT   | for a pack, with VAT
//   SALE_PRICE          | for the supplier's measure           | for a pack
struct TADeliveryItem : TDeliveryItem {
    double FileQuantity = 0; // in the supplier's measure; may be half a pack
    QString SupplierCode;
    QString FileArticleName;
    QString FileNZOKCode;
    QString Barcode1;
    QString Barcode2;
    QString Description;
    bool IsMarkedForDeletion = false; // the user doesn't receive it

    // Only for a line from another pharmacy of the chain.
    std::shared_ptr<TSourceArticle> Source;

    // The pharmacy's article, once the line is linked to one, and what goes with it.
    std::shared_ptr<const TArticle> Article; // only has what TDeliveredArticle reads
    TArticleMeasure Measure;                 // the measure in which the file counts
    Currency LastSalePrice;
    Currency LastBuyPrice;
    QString GroupName;
    double PacksInStock = 0;

    // The file's price can't be used, so the user has to type one.
    bool HasBadBuyPrice = false;
    bool HasBadSalePrice = false;
    // In place of the file's price; for the same measure as the shown one.
    std::optional<Currency> TypedSalePrice;

    // What the user sees of the sale price. He can change the first two.
    Currency ShownSalePrice;
    bool OverridePrice = false;
    TPriceSourceType PriceSourceType = psNone;
    int ShownFactor = 1; // the shown price is for so many of the supplier's measure

    void TypeBuyPrice(Currency Price); // raises when the file has a good price
    Currency ShownPackPrice() const { return ShownSalePrice * Measure.Factor / ShownFactor; }
    Currency BuyPriceWithVAT() const { return Source ? BUY_PRICE : BUY_PRICE * (1 + VAT / 100); }
    Currency BuyPriceWithoutVAT() const { return Source ? BUY_PRICE / (1 + VAT / 100) : BUY_PRICE; }
    Currency Total(Currency Price) const { return Source ? ValueAt(Price) : Price * FileQuantity; }
    double ShownQuantity() const { return Source ? double(QUANTITY) / Factor() : FileQuantity; }
};

class TADeliveryItems : public TObjectList<TADeliveryItem> {
public:
    TADeliveryItems();

    int CountIf(const std::function<bool(const TADeliveryItem& Line)>& Holds) const;
    Currency TotalBuyPrice() const;
};
