#include "Src/sale/model/Distribution.h"

#include "Src/sale/model/RetailSale.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

int TakenFromLot(const TSaleItem& Line, int LotID)
{
    int Quantity = 0;
    for (const TDeliverySale& Part : Line.DeliverySales)
        if (Part.DeliveryItemID == LotID)
            Quantity += Part.GivenQuantity();
    return Quantity;
}

} // namespace

bool TQuantityDistribution::LoadBatches(const QList<TLotOrder>& Order, int DeliveryItemID)
{
    const TSale& Sale = FLine.Sale();
    FLots = LoadLots({.ArticleID = FLine.Article.ID(),
                      .SaleID = Sale.ID(),
                      .LotID = DeliveryItemID,
                      .Suppliers = GeneralOptions->ShowConsignQntsInDirectSale() ? TLotSuppliers::Any
                                                                                 : TLotSuppliers::Ordinary,
                      .NeedsShelf = true,
                      .Order = Order});
    FChosen.clear();

    // What another line of the sale takes from a lot is not there for this one.
    if (&FLine != &Sale.EditItem())
        for (const TSaleItem& Other : Sale.Items)
            if (&Other != &FLine && Other.Article.ID() == FLine.Article.ID())
                for (TLot& Lot : FLots)
                    Lot.Available = std::max(0, Lot.Available - TakenFromLot(Other, Lot.ID));

    const int Available = TotalAvailable(FLots);
    const bool IsCovered = Available >= FLine.Quantity();
    if (!IsCovered)
        FLine.SetQuantity(Available);
    return IsCovered;
}

int TQuantityDistribution::Remainder() const
{
    return FLine.Quantity() - TotalTaken(FLots);
}

void TQuantityDistribution::Fill()
{
    for (TLot& Lot : FLots)
        Lot.Take(TakenFromLot(FLine, Lot.ID));
    Pour(FLots, Remainder());
}

void TQuantityDistribution::FillAnew()
{
    FChosen.clear();
    for (TLot& Lot : FLots)
        Lot.Taken = 0;
    Pour(FLots, FLine.Quantity());
}

int TQuantityDistribution::Choose(qsizetype Index, int Quantity)
{
    FChosen.insert(Index);
    FLots[Index].Take(Quantity);
    int Rest = FLine.Quantity() - FLots[Index].Taken;
    for (qsizetype At = 0; At < FLots.size(); ++At) {
        if (At == Index)
            continue;
        TLot& Lot = FLots[At];
        Lot.Take(At > Index && !FChosen.contains(At) ? Rest : std::min(Lot.Taken, Rest));
        Rest -= Lot.Taken;
    }
    for (qsizetype At = 0; At < FLots.size() && Remainder() > 0; ++At)
        if (!FChosen.contains(At))
            FLots[At].Take(FLots[At].Taken + Remainder());
    return Remainder();
}

void TQuantityDistribution::Apply()
{
    TObjectList<TDeliverySale>& Parts = FLine.DeliverySales;
    const double Discount = FLine.GetDiscount();
    const double OwnDiscount = Parts.Count() > 0 ? Parts[0].OwnDiscount : 0;

    for (int At = Parts.Count() - 1; At >= 0; --At) {
        TDeliverySale& Part = Parts[At];
        const auto Lot = std::ranges::find(FLots, Part.DeliveryItemID, &TLot::ID);
        if (Lot == FLots.end() || Lot->Taken == 0 || FLine.FindDeliverySale(Lot->ID) != &Part) {
            Parts.Take(At);
            continue;
        }
        Part.VAT = FLine.SaleVAT();
        Part.SetGivenQuantity(Lot->Taken);
    }

    // A lot that joins the line is sold on the line's terms.
    for (const TLot& Lot : FLots) {
        if (Lot.Taken == 0 || FLine.FindDeliverySale(Lot.ID))
            continue;
        TDeliverySale& Part = FLine.AddDeliverySale();
        Part.SetLot(Lot);
        Part.SetGivenQuantity(Lot.Taken);
        Part.SetOfferedPrice(Lot.SalePrice);
        Part.SetDiscount(Discount);
        Part.OwnDiscount = OwnDiscount;
        if (FLine.Card.Programme != cpNone)
            Part.ApplyCard();
    }
}
