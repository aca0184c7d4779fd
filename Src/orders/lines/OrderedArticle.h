#pragma once

#include "Platform/db/Routines.h"
#include "Src/orders/lines/OrderParams.h"

#include <vector>

// An article of ours as orders know it. Quantities are in the measure of orders, which is also the supplier's
// pack; the database counts in units, the smallest ones.
struct TOrderedArticle {
    int ID = 0; // 0: goods that we don't keep
    QString Name, NZOKCode, Generica, Strength, Group, Producer, Shelf, Info;
    QString Measure = "Опаковка";
    int UnitsInPack = 1, MeasuresInPack = 1;
    double Left = 0, Sold = 0;
    std::optional<double> MinReserve, MaxReserve;
    Currency BuyPrice; // of a pack; 0: never bought
    QString Supplier;  // at whom

    QString ReplacedBy;          // the article to which its goods were given, with its code
    bool IsBlocked = false;      // nobody may order it
    bool IsFreeOfCharge = false; // the fund pays the supplier, who takes no orders for it over the internet

    bool operator==(const TOrderedArticle&) const = default;
    double FromUnits(double Units) const { return Units * MeasuresInPack / UnitsInPack; }
    int ToUnits(double Quantity) const { return qRound(Quantity * UnitsInPack / MeasuresInPack); }
    // As many packs as so much was of the article before its measures changed; a broken one counts.
    int AsManyPacks(int Quantity, const TOrderedArticle& Before) const
    {
        return (Quantity * MeasuresInPack + Before.MeasuresInPack - 1) / Before.MeasuresInPack;
    }
};

// Any number of articles at once, in no particular order; one that is gone is left out.
std::vector<TOrderedArticle> ReadArticles(const TOrderParams& Params, const QList<int>& IDs);

// For statements that find them in another way: the parameters that those have in common, and a row of
// ORDERED_ARTICLE with QUANTITY_SOLD, BUY_PRICE and SUPPLIER_NAME.
TParams ArticleParams(const TOrderParams& Of);
TOrderedArticle ReadArticle(const TStatement& Row);
