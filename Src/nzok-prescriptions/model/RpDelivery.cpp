#include "Src/nzok-prescriptions/model/RpDelivery.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/fiscal/documents/Cents.h"
#include "Src/nomenclatures/lookups/DeliveryLookups.h"
#include "Src/nzok-prescriptions/model/PrescriptionItem.h"
#include "Src/settings/AppGeneralOptions.h"

TRpDelivery::TRpDelivery(TPrescriptionItem& Item, const TLot& Lot) : Item(Item)
{
    SetLot(Lot);
}

void TRpDelivery::SetLot(const TLot& Lot)
{
    TLotPart::SetLot(Lot);
    SalePrice = Lot.SalePrice;
    BuyPrice = Lot.BuyPrice;
    SupplierUnitPriceVAT = Lot.SupplierUnitPriceVAT();
}

Currency TRpDelivery::PatientAmount() const
{
    return PatientShareOfPart(Item.Prices(), Item.Discount(), GivenQuantity());
}

Currency TRpDelivery::MinimumPackPrice() const
{
    const TAppGeneralOptions& Options = *GeneralOptions;
    const bool BuyPriceIsBase = Options.UseBuyPriceForLimitInSaleNZOK();
    Currency Base = BuyPriceIsBase ? ToCents(BuyPrice) : SupplierUnitPriceVAT;
    if (Base <= 0 && Options.UsePrevSUPriceVatByRabateDelItemsPriceLimit()) // a rebate has cost nothing
        Base = (BuyPriceIsBase ? GetPreviousBuyPrice
                               : GetPreviousSupplierPriceWithVAT)(Item.Article.ID(), DeliveryItemID, dkNZOK);
    return ToCents(Base * (1 + Options.SalePriceLimitSaleNZOKOverrate().ToDouble() / 100)) +
           ToCents(Options.SalePriceLimitSaleNZOKOverratePrice());
}

TItemRow TRpDelivery::Row() const
{
    const auto ShareOf = [this](Currency OfLine, double Discount) {
        const QList<TRpDelivery*> All = Item.Deliveries();
        if (this != All.last())
            return PatientShareOfPart(Item.Prices(), Discount, GivenQuantity());
        for (const TRpDelivery* Earlier : All.first(All.size() - 1))
            OfLine -= PatientShareOfPart(Item.Prices(), Discount, Earlier->GivenQuantity());
        return OfLine;
    };
    return {.UnitSalePrice = Item.UnitSalePrice(),
            .Discount = Item.Discount(),
            .VAT = Item.VAT(),
            .Gross = ShareOf(Item.PatientPriceNoDiscount(), 0),
            .Total = ShareOf(Item.PatientPrice(), Item.Discount()),
            .CardDiscountSum = ToCents(Item.Card.USPDiscountSum * GivenQuantity() / Item.AtomicFactor())};
}

void TRpDelivery::StoreOwnRows(bool IsNew)
{
    const TParams Values{{"ID", ID},
                         {"QUANTITY", Item.PrescribedQuantity()},
                         {"MKB", Item.MKB().trimmed().toUpper()},
                         {"PRICE", Item.UnitReimbursationPrice()},
                         {"PERIOD", Item.ItemPeriod()}};
    ExecSQL(
        IsNew
            ? R"(INSERT INTO PRESCRIPTION_ITEM (ID, PRESCRIBED_QUANTITY, MKB, UNIT_REIMBURSATION_PRICE, PERIOD)
                 VALUES (:ID, :QUANTITY, :MKB, :PRICE, :PERIOD))"
            : R"(UPDATE PRESCRIPTION_ITEM
                 SET PRESCRIBED_QUANTITY = :QUANTITY, MKB = :MKB, UNIT_REIMBURSATION_PRICE = :PRICE,
                     PERIOD = :PERIOD
                 WHERE ID = :ID
                   AND (PRESCRIBED_QUANTITY IS DISTINCT FROM :QUANTITY OR MKB IS DISTINCT FROM :MKB
                        OR UNIT_REIMBURSATION_PRICE IS DISTINCT FROM :PRICE OR PERIOD IS DISTINCT FROM :PERIOD))",
        Values);
}
