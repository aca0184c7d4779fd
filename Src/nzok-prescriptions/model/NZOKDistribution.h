#pragma once

#include "Src/counter/document/Lots.h"
#include "Src/nomenclatures/articles/ArticleStock.h"

#include <functional>

class TPrescriptionItem;

bool IsDistributedByStickers(); // otherwise quantities are distributed by deliveries

// A line's quantity distributed over its lots, as the user sees and changes it. The line and the database
// stay as they are until SaveChangedStickers and ApplyToLine.
//
//     TNZOKDistribution Distribution(Line, Line.PrescribedQuantity());
//     Distribution.Distribute();
//     Distribution.Lots[1].Take(30);
//     Distribution.ApplyToLine(false);
class TNZOKDistribution {
public:
    TNZOKDistribution(TPrescriptionItem& Line, int Quantity) : Line(Line), Quantity(Quantity) {}

    TPrescriptionItem& Line;
    int Quantity; // the wanted quantity; distributing lowers it to what the lots could give
    QList<TLot> Lots;

    bool Distribute(); // reads the lots anew and begins with those of the line; false when there is no stock
    int DistributedQuantity() const { return TotalTaken(Lots); }
    bool IsComplete() const { return DistributedQuantity() == Quantity; }
    bool UsesOtherDeliveryTypes() const;

    void SaveChangedStickers() const; // all or none, where the workstation may change stickers

    // Makes the line's parts, and answers the given quantity. What has been sold meanwhile is taken from
    // later lots with the same sticker and supplier, or is missing. With Transfer, goods from other stores
    // are moved to the fund's first.
    int ApplyToLine(bool Transfer);

private:
    QList<TLot> TakeFromPresentLots(const QList<TLot>& Wanted, TLotStore Store) const;
    void PriceOtherStoresAsFund() const;
};

// Lets the user distribute a quantity of the line, and applies the result. False when he gives up.
inline std::function<bool(TPrescriptionItem& Line, int Quantity)> ExecuteDistributionDialog;
