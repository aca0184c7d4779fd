#pragma once

#include "Platform/db/Routines.h"
#include "Src/orders/lines/OrderParams.h"

#include <vector>

// An article of ours as orders know it. Quantities are in the measure of orders, which is also the supplier's
// pack; the database counts in units, the smallest ones.
struct TOrderedArticle {
    int ID = 0; // 0 for goods that we don't keep
    QString Name, NZOKCode, Generica, Strength, Group, Producer, Shelf, Info;
    QString Measure = "Опаковка";
    int UnitsInPack = 1, MeasuresInPack = 1;
    double Left = 0, Sold = 0;
    std::optional<double> MinReserve, MaxReserve;
    Currency BuyPrice; // of a pack; 0 when the article was never bought
    QString Supplier;  // who has delivered it at that price

    QString ReplacedBy;          // the article to which its goods were given, with its code
    bool IsBlocked = false;      // nobody may order it
    bool IsFreeOfCharge = false; // the fund pays the supplier, who takes no orders for it over the internet

    bool operator==(const TOrderedArticle&) const = default;
    double FromUnits(double Units) const { return Units * MeasuresInPack / UnitsInPack; }
    int ToUnits(double Quantity) const { return qRound(Quantity * UnitsInPack / MeasuresInPack); }
    // The packs that a quantity makes, which was ordered before the article's measures changed. A broken pack
    // counts as one.
    int AsManyPacks(int Quantity, const TOrderedArticle& Before) const
    {
        return (Quantity * MeasuresInPack + Before.MeasuresInPack - 1) / Before.MeasuresInPack;
    }
};

// Reads any number of articles at once, in no particular order. Those that are gone are left out.
std::vector<TOrderedArticle> ReadArticles(const TOrderParams& Params, const QList<int>& IDs);

// For statements that find articles in another way: the parameters that they have in common, and the article
// in a row of ORDERED_ARTICLE with QUANTITY_SOLD, BUY_PRICE and SUPPLIER_NAME.
TParams ArticleParams(const TOrderParams& Of);
TOrderedArticle ReadArticle(const TStatement& Row);
