#pragma once

#include <QString>

#include <vector>

// A unit in which an article is sold and counted. The factor says how many
// of them make a pack: the pack has 1, and the atomic measure, the smallest
// one, the largest. Stock and documents hold quantities in atomic units.
struct TArticleMeasure {
    int ID = -1;
    int MeasureNameID = -1;
    int Factor = 1;
    bool IsAtomic = false;
    QString Name = {};
    QString ShortName = {};

    bool operator==(const TArticleMeasure&) const = default;
};

using TArticleMeasures =
    std::vector<TArticleMeasure>; // by ascending factor: the pack first, the atomic measure last

TArticleMeasures LoadArticleMeasures(int ArticleID);
TArticleMeasure MakeMeasure(int ID, int MeasureNameID, int Factor); // reads its names

int IndexOfMeasure(const TArticleMeasures& Measures, int ID); // -1 when the measure isn't there
const TArticleMeasure* FindAtomicMeasure(const TArticleMeasures& Measures);
int AtomicFactor(const TArticleMeasures& Measures); // atomic units in a pack

// Raises what is wrong with an article's measures. Each needs a name and a factor of its own, one has to be
// the pack, and every factor must divide the next larger one.
void CheckMeasures(const TArticleMeasures& Measures);

// Quantities as users read and type them: with a pack of 20 tablets in 2
// blisters, 45 is "2/0/5". The text begins with the given measure, so from
// the blister down 45 is "4/5"; an unknown measure stands for the pack.
QString QuantityToMeasuresText(qint64 Quantity, int MeasureID, const TArticleMeasures& Measures);

// The same text in a form that can be multiplied by a price: with a pack of 30, 37 is "1 7/30".
QString QuantityAsFraction(int Quantity, int PackFactor);

// Reads such a text. False, with Quantity untouched, when it is no quantity, or too large a one.
bool ParseMeasuresQuantity(const QString& Text, int& Quantity, int MeasureID,
                           const TArticleMeasures& Measures);
