#pragma once

#include "Src/counter/document/Lots.h"

#include <QSet>

class TSaleItem;

// Decides how much of a line's quantity each lot gives, and makes the line's priced parts of that. It writes
// nothing, and until Apply it changes the line only by cutting a quantity that the lots don't hold.
class TQuantityDistribution {
public:
    explicit TQuantityDistribution(TSaleItem& Line) : FLine(Line) {}

    const QList<TLot>& Lots() const { return FLots; }

    // With nothing taken. False when the quantity had to be cut.
    bool LoadBatches(const QList<TLotOrder>& Order, int DeliveryItemID = -1);

    void Fill();     // keeps the parts that the line has; the first lots give or take the difference
    void FillAnew(); // from the first lot on

    // The user wants so much of one lot. The lots behind it follow, then those before it, but for the ones
    // that he has set already. Answers what is left without a lot.
    int Choose(qsizetype Index, int Quantity);

    void Apply();

private:
    int Remainder() const;

    TSaleItem& FLine;
    QList<TLot> FLots;
    QSet<qsizetype> FChosen;
};
