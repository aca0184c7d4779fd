#pragma once

#include "Src/counter/document/Lots.h"
#include "Src/nomenclatures/articles/ArticleStock.h"

#include <functional>

class TPrescriptionItem;

bool IsDistributedByStickers(); // else by deliveries

// A line's quantity spread over its lots, as the user sees and changes it. The line and the database stay as
// they are until SaveChangedStickers and ApplyToLine.
//
//     TNZOKDistribution Distribution(Line, Line.PrescribedQuantity());
//     Distribution.Distribute();
//     Distribution.Lots[1].Take(30);
//     Distribution.ApplyToLine(false);
class TNZOKDistribution {
public:
    TNZOKDistribution(TPrescriptionItem& Line, int Quantity) : Line(Line), Quantity(Quantity) {}

    TPrescriptionItem& Line;
    int Quantity; // that is asked for; distributing lowers it to what the lots gave
    QList<TLot> Lots;

    bool Distribute(); // reads the lots anew and begins with what the line holds; false without any stock
    int DistributedQuantity() const { return TotalTaken(Lots); }
    bool IsComplete() const { return DistributedQuantity() == Quantity; }
    bool UsesOtherDeliveryTypes() const;

    void SaveChangedStickers() const; // where the workstation may change them; all, or it raises

    // Makes the line's parts and its given quantity, which it answers. What has been sold meanwhile comes
    // from later lots of the same sticker and supplier, or is missing. Transfer moves what comes from other
    // stores into the fund's first.
    int ApplyToLine(bool Transfer);

private:
    QList<TLot> TakeFromPresentLots(const QList<TLot>& Wanted, TLotStore Store) const;
    void PriceOtherStoresAsFund() const;
};

// Lets the user distribute a quantity of the line, and applies that; false when he gives up.
inline std::function<bool(TPrescriptionItem& Line, int Quantity)> ExecuteDistributionDialog;
