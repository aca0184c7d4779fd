#include "Src/nzok-prescriptions/model/NZOKDistribution.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/users/Session.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/nomenclatures/lookups/DeliveryLookups.h"
#include "Src/nzok-prescriptions/model/Prescription.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/stock/transfers/LinkedLots.h"
#include "Src/stock/transfers/StoreTransfer.h"

namespace {

bool IsOfFund(const TLot& Lot)
{
    return Lot.DeliveryType == StoreID(dkNZOK);
}

TLotSuppliers SuppliersFor(const TPrescription& Prescription)
{
    if (!GeneralOptions->UseSpecialSupplierForNZOKPrescr())
        return TLotSuppliers::Any;
    return Prescription.IsSpecialPrescription() ? TLotSuppliers::Special : TLotSuppliers::Ordinary;
}

QList<TLotOrder> PharmacysLotOrder()
{
    if (GeneralOptions->DistributeNZOKQntFromParcelsWhichExpirationDateIsEarliest())
        return {loExpiryDate, loDeliveryDate};
    return {loDeliveryDate};
}

// The lots from which a line may take: the fund's first, then those for free sale, those on consignment, and
// at last those that have expired.
QList<TLot> LoadLotsOfLine(const TPrescriptionItem& Line, TLotQuery Query)
{
    Query.ArticleID = Line.Article.ID();
    Query.SaleID = Line.Prescription.ID();
    Query.Suppliers = SuppliersFor(Line.Prescription);
    Query.Order.prepend(loDeliveryType);
    QList<TLot> Lots = LoadLots(Query);
    std::ranges::stable_partition(Lots, IsOfFund);
    std::ranges::stable_partition(Lots, std::not_fn(&TLot::IsExpired));
    return Lots;
}

// Moves a quantity to the fund's store, at once and for good. Answers the new lot, with all of it taken.
TLot TransferToFund(const TSaleLine& Line, const TLot& Lot, int Quantity)
{
    TStoreTransfer Transfer;
    Transfer.TransferQuantity(GetCurrentUserID(), KindOfStore(Lot.DeliveryType), dkNZOK,
                              {Lot.ID, Line.Article.ID(), Line.AtomicFactor()}, Quantity, -1);
    TLot Moved = LoadLot(Transfer.GetDestDelItemID(Lot.ID));
    Moved.Take(Quantity);
    return Moved;
}

} // namespace

bool IsDistributedByStickers()
{
    return GeneralOptions->PRESCR_QNT_DISTRIBUTE_TYPE() == 0;
}

bool TNZOKDistribution::Distribute()
{
    Lots = LoadLotsOfLine(Line,
                          {.Store = MayUseGeneralStore() ? TLotStore::Any : TLotStore::Fund,
                           .NeedsShelf = true,
                           .Order = IsDistributedByStickers() ? QList{loDeliveryDate} : PharmacysLotOrder()});
    for (TLot& Lot : Lots)
        if (const TRpDelivery* Part = Line.FindDeliveryByDeliveryItem(Lot.ID))
            Lot.Take(Part->GivenQuantity());

    const int Wanted = std::min(Quantity, TotalAvailable(Lots));
    // What had expired on the day of the sale goes back first, and is taken again only where the others have
    // too little. What has expired since then is what the patient got.
    const QDate Day = Line.Prescription.SaleDate().date();
    for (TLot& Lot : Lots)
        if (Lot.ExpiryDate.isValid() && Lot.ExpiryDate < Day && DistributedQuantity() > Wanted)
            Lot.Taken = 0;
    int Rest = Wanted - DistributedQuantity();
    if (Rest >= 0 || Line.Article.HAS_STICKER()) {
        Pour(Lots, Rest);
    } else {
        const int Pack = Line.AtomicFactor();
        for (TLot& Lot : Lots) { // only whole packs are given back
            Rest = -((-Rest + Pack - 1) / Pack * Pack);
            const int Back = std::min(-Rest, Lot.Taken);
            Lot.Taken -= Back;
            Rest += Back;
        }
    }
    Quantity = DistributedQuantity();
    return Wanted > 0;
}

bool TNZOKDistribution::UsesOtherDeliveryTypes() const
{
    return std::ranges::any_of(Lots, [](const TLot& Lot) { return Lot.Taken > 0 && !IsOfFund(Lot); });
}

void TNZOKDistribution::SaveChangedStickers() const
{
    if (!AppOptions->AllowPrescStickerChange())
        return;
    QList<TLot> Changed = Lots;
    Changed.removeIf([](const TLot& Lot) { return Lot.Sticker == LoadLot(Lot.ID).Sticker; });
    if (Changed.isEmpty())
        return;
    ChangeDatabase({lkStock}, [&] {
        for (const TLot& Lot : Changed)
            ExecSQL("UPDATE DELIVERY_ITEM SET STICKER = :STICKER WHERE ID = :ID",
                    {{"STICKER", Lot.Sticker}, {"ID", Lot.ID}});
    });
}

int TNZOKDistribution::ApplyToLine(bool Transfer)
{
    QList<TLot> Wanted = Lots;
    Wanted.removeIf([](const TLot& Lot) { return Lot.Taken == 0; });
    for (TLot& Lot : Wanted)
        if (Transfer && !IsOfFund(Lot))
            Lot = TransferToFund(Line, Lot, Lot.Taken);

    const bool StaysInOtherStores = !Transfer && UsesOtherDeliveryTypes();
    Line.TakeFromLots(TakeFromPresentLots(Wanted, StaysInOtherStores ? TLotStore::Any : TLotStore::Fund),
                      true);
    if (StaysInOtherStores && GeneralOptions->UseLastNZOKDelPriceForStoreTransfer())
        PriceOtherStoresAsFund();
    return Line.DistributedQuantity();
}

// Takes the wanted quantities from the lots that are there now, in the order of Wanted.
QList<TLot> TNZOKDistribution::TakeFromPresentLots(const QList<TLot>& Wanted, TLotStore Store) const
{
    QList<TLot> Present = LoadLots({.ArticleID = Line.Article.ID(),
                                    .SaleID = Line.Prescription.ID(),
                                    .Store = Store,
                                    .NeedsShelf = true});
    QList<TLot*> Used;
    for (const TLot& Wish : Wanted) {
        int Rest = Wish.Taken;
        for (auto Lot = std::ranges::find(Present, Wish.ID, &TLot::ID); Lot != Present.end() && Rest > 0;
             ++Lot) {
            if (Lot->ID != Wish.ID && (Lot->Sticker != Wish.Sticker || Lot->SupplierID != Wish.SupplierID))
                continue;
            const int Before = Lot->Taken;
            Lot->Take(Before + Rest);
            Rest -= Lot->Taken - Before;
            if (Before == 0)
                Used.append(&*Lot);
        }
    }
    QList<TLot> Taken;
    for (const TLot* Lot : Used)
        Taken.append(*Lot);
    return Taken;
}

void TNZOKDistribution::PriceOtherStoresAsFund() const
{
    const Currency Price = GetLastNZOKDeliverySalePrice(Line.Article.ID());
    for (TRpDelivery* Part : Line.Deliveries())
        if (Price != 0 && GetDeliveryItemDelType(Part->DeliveryItemID) != StoreID(dkNZOK))
            Part->SalePrice = Price;
}

bool TPrescriptionItem::ExecuteQuantityDistribution()
{
    return ExecuteDistributionDialog(*this, QuantityToGive());
}

bool TPrescriptionItem::RedistributeGivenQuantity()
{
    const int Before = GivenQuantity();
    TNZOKDistribution Distribution(*this, Before);
    Distribution.Distribute();
    return Distribution.ApplyToLine(true) == Before;
}

bool TPrescriptionItem::AutoDistributeQuantity(bool UseGeneralStore, bool Transfer)
{
    return AutoDistributeQuantityFromLot(UseGeneralStore, Transfer, -1);
}

bool TPrescriptionItem::AutoDistributeQuantityFromLot(bool UseGeneralStore, bool Transfer, int LotID)
{
    QList<TLot> Lots = LoadLotsOfLine(*this, {.LotID = LotID,
                                              .Store = UseGeneralStore ? TLotStore::Any : TLotStore::Fund,
                                              .Order = PharmacysLotOrder()});
    const auto IsHeld = [this](const TLot& Lot) { return FindDeliveryByDeliveryItem(Lot.ID) != nullptr; };
    Lots.removeIf(
        [&](const TLot& Lot) { return Lot.DeliveryType == StoreID(dkConsignment) && !IsHeld(Lot); });
    Pour(Lots, GivenQuantity());
    for (TLot& Lot : Lots)
        if (Transfer && Lot.Taken > 0 && !IsOfFund(Lot) && !IsHeld(Lot))
            Lot = TransferToFund(*this, Lot, Lot.Taken);
    TakeFromLots(Lots, false);
    return GivenQuantity() > 0;
}

void TPrescriptionItem::ConvertGeneralStoreDeliveries()
{
    for (const auto& Part : FDeliveries)
        if (const TLot Lot = LoadLot(Part->DeliveryItemID); !IsOfFund(Lot)) {
            Part->SetLot(TransferToFund(*this, Lot, Part->GivenQuantity()));
            MarkModified();
        }
}
