#pragma once

#include "Library/DVObjectDataSet/ObjectList.h"
#include "Src/orders/lines/Offer.h"
#include "Src/orders/lines/OrderedArticle.h"

#include <QVariantHash>

#include <array>
#include <functional>

inline constexpr int MaxOrdered = 99999; // packs of one article; a larger number is a scanned barcode

// A line of any order: our article, what the supplier says of it, and how much is wanted.
struct TOrderLine {
    TOrderedArticle Article;
    TOffer Offer;               // the offer of the chosen supplier
    std::vector<TOffer> Others; // the offers of all suppliers among whom the order is divided
    int Ordered = 1;            // in packs of the supplier
    int FromStore = 0;          // packs of ours that the chain's central store shall give
    int StoredID = 0;           // the stored line's ID; 0 for a new one
    int TargetAction = 0;       // the target action in which the goods were chosen
    int Action = 0;             // the promotion for which they were chosen
    std::array<std::optional<double>, 3> PeriodSold; // packs
    QVariantHash More;                               // what add-ons show in columns of their own

    int Wanted() const { return Ordered + FromStore * Article.MeasuresInPack; } // from all sources
    Currency BuyPrice() const; // for a pack of ours: what the chosen supplier asks, or what was paid last
    Currency TotalBuyPrice() const { return BuyPrice() * Ordered / Article.MeasuresInPack; }
    std::optional<Currency> Price() const { return Offer.PriceFor(Ordered); }
    std::optional<Currency> Total() const;
    bool HasPromotion() const;
    bool HasOtherFundCode() const; // our fund code isn't that of the supplier's list, and both are known
    QString Name() const { return Article.ID > 0 ? Article.Name : Offer.Name; }
};

// The lines of one order, with the columns that windows, printouts and files know them by.
class TOrderLines : public TObjectList<TOrderLine> {
public:
    TOrderLines();

    TOrderLine* FindArticle(int ID) const; // null when there is none
    TOrderLine* FindCode(const QString& Code) const;
    void TakeOff(const QString& Code, int Ordered); // takes off what the supplier has got already
    void Drop(const std::function<bool(const TOrderLine& Line)>& If);
    Currency Sum() const; // what the supplier asks, to the stotinka
};
