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

    // Loads the lots, with nothing taken yet. False when the quantity had to be cut.
    bool LoadBatches(const QList<TLotOrder>& Order, int DeliveryItemID = -1);

    void Fill();     // keeps the line's parts; the first lots give or take the difference
    void FillAnew(); // distributes all from the first lot on

    // Takes this quantity from one lot, as the user wants. The lots behind it give the rest, then those
    // before it, but for lots that he has set already. Answers what no lot gives.
    int Choose(qsizetype Index, int Quantity);

    void Apply();

private:
    int Remainder() const;

    TSaleItem& FLine;
    QList<TLot> FLots;
    QSet<qsizetype> FChosen;
};
