#pragma once

#include "Library/DVObjectDataSet/ObjectList.h"
#include "Platform/values/Currency.h"
#include "Src/core/documents/DeliveryKind.h"
#include "Src/nomenclatures/articles/ArticleMeasures.h"

#include <QDate>

// Whether this user may fill the fund's stock from free sale and consignment, too.
bool MayUseGeneralStore();

// A lot of an article that the fund takes for the same
// product as the prescribed one. Quantities are atomic units.
struct TLinkedLot {
    int DeliveryItemID = -1;
    TDeliveryKind Store = dkNZOK;
    int ArticleID = -1;
    QString NZOKCode, ArticleName, ParcelNo, DelTypeName, ShelfName;
    QDate ExpiryDate;
    int DeliveryNo = 0;
    Currency SalePrice;
    TArticleMeasures Measures;
    int AtomicFactor = 1;
    bool IsDivisible = false;
    int QuantityLeft = 0;
    int GivenQuantity = 0;
};

// The lots from which the stock of a prescribed article can be filled up, the fund's first and the oldest
// first. Each knows how much it shall give: whole packs, or single units of a divisible product.
class TLinkedLots : public TObjectList<TLinkedLot> {
public:
    TLinkedLots();

    void Load(const QString& NZOKCode, bool IsSpecialSupplier); // loads nothing for an unknown code
    // Loads the lots of one article, to be moved to another.
    void LoadFrom(int ArticleID, int ForArticleID, bool IsSpecialSupplier);
    int Total() const;
    QString TotalInPacks() const { return QuantityToMeasuresText(Total(), 0, FMeasures); }

    // These raise the reason when the lot can't give that much.
    void AddPacks(TLinkedLot& Lot, int Count) const;
    void AddUnits(TLinkedLot& Lot, int Count) const;

    QStringList Distribute(int RequiredQuantity); // takes packs first; answers what was refused

    // Moves the lots. It stops at the first one that fails;
    // those before it are moved, and give nothing any more.
    void Transfer();

private:
    void ReadLots(const char* Codes, const QVariant& Of, int ForArticleID, bool IsSpecialSupplier);

    int FArticleID = -1;
    TArticleMeasures FMeasures;
};

// A line of a prescription that lacks stock, while linked articles have some.
struct TLinkedNZOKArticleTransferInfo {
    QString NZOKCode;
    int Quantity; // the missing quantity
};

struct TLinkedNZOKArticleTransferInfoItems : QList<TLinkedNZOKArticleTransferInfo> {
    void AddIfShort(int ArticleID, int RequiredQuantity);
    QString CodesText() const;
};
