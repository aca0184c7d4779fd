#pragma once

#include "Library/DVObjectDataSet/ObjectList.h"
#include "Platform/values/Currency.h"
#include "Src/core/documents/DeliveryKind.h"
#include "Src/nomenclatures/articles/ArticleMeasures.h"

#include <QDate>

// May this user fill the fund's stock from free sale and consignment, too?
bool MayUseGeneralStore();

// A lot of an article that the fund takes for the same product. Quantities are atomic units.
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

// The lots from which a prescribed article may be filled up, the fund's first and the oldest first, and how
// much each shall give: whole packs, or single units of a divisible product.
class TLinkedLots : public TObjectList<TLinkedLot> {
public:
    TLinkedLots();

    void Load(const QString& NZOKCode, bool IsSpecialSupplier); // none for an unknown code
    // Those of one article, for another.
    void LoadFrom(int ArticleID, int ForArticleID, bool IsSpecialSupplier);
    int Total() const;
    QString TotalInPacks() const { return QuantityToMeasuresText(Total(), 0, FMeasures); }

    // Raise why the lot can't give such a part.
    void AddPacks(TLinkedLot& Lot, int Count) const;
    void AddUnits(TLinkedLot& Lot, int Count) const;

    QStringList Distribute(int RequiredQuantity); // packs first; answers what was refused on the way

    // Stops at the first lot that fails; those before it are moved, and give nothing any more.
    void Transfer();

private:
    void ReadLots(const char* Codes, const QVariant& Of, int ForArticleID, bool IsSpecialSupplier);

    int FArticleID = -1;
    TArticleMeasures FMeasures;
};

// The lines of a prescription that lack stock which linked articles have.
struct TLinkedNZOKArticleTransferInfo {
    QString NZOKCode;
    int Quantity; // that is missing
};

struct TLinkedNZOKArticleTransferInfoItems : QList<TLinkedNZOKArticleTransferInfo> {
    void AddIfShort(int ArticleID, int RequiredQuantity);
    QString CodesText() const;
};
