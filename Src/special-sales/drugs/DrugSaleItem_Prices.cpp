#include "Src/special-sales/drugs/DrugSaleItem.h"

#include "Src/sale/model/SaleArithmetic.h"
#include "Src/special-sales/drugs/DrugSale.h"

// SP_SALE_TOTAL and SP_SALE_COR_TOTAL repeat the roundings in this file.

TDSDelivery::TDSDelivery(const TDrugSaleItem& Line, const TLot& Lot)
    : UnitSalePrice(Lot.SalePrice), FLine(&Line)
{
    SetLot(Lot);
}

TItemRow TDSDelivery::Row() const
{
    return {.UnitSalePrice = FLine->UnitSalePrice(),
            .Discount = FLine->Discount(),
            .VAT = FLine->VAT(),
            .Gross = FLine->Gross(GivenQuantity()),
            .Total = TotalAt(FLine->UnitSalePrice(), GivenQuantity()),
            .CardDiscountSum = FLine->OfQuantity(ProgrammeDiscountSum, GivenQuantity())};
}

Currency TDSDelivery::TotalAt(Currency PackPrice, int Quantity) const
{
    return FLine->Charged(PackPrice, Quantity);
}

Currency TDrugSaleItem::OfQuantity(Currency PackPrice, int Quantity) const
{
    return ToCents(PackPrice * Quantity / AtomicFactor());
}

Currency TDrugSaleItem::Charged(Currency PackPrice, int Quantity) const
{
    const TDiscountMethod Method = FSale.DiscountMethod();
    return OfQuantity(Method == dmMathematical ? PackPrice - ToCents(PackPrice * (Discount() / 100))
                                               : ToCents(Currency(Discounted(PackPrice, Discount(), Method))),
                      Quantity);
}

// Keeps four decimals, as they are stored, so that the line costs the same when it is opened again.
void TDrugSaleItem::SetDiscount(const double& Percent)
{
    const bool Multiplies = FSale.DiscountMethod() == dmMathematical;
    const double Lowest = Card.Programme != cpNone ? Card.StandardDiscount
                          : Multiplies             ? -1000
                                                   : LowestDividingDiscount;
    FDiscount = Currency(std::clamp(Percent, Lowest, Multiplies ? 100 : 99999.0)).ToDouble();
    Changed();
}

void TDrugSaleItem::SetPrice(Currency Amount)
{
    const bool Multiplies = FSale.DiscountMethod() == dmMathematical;
    const double Wanted = ToCents(Amount).ToDouble();
    const double Full = FUnitSalePrice.ToDouble() * Quantity() / AtomicFactor() *
                        (Multiplies ? 1 - FSale.Discount() / 100 : 1);
    constexpr int HighestMarkup = 10; // times the full price; a higher sum is a barcode in the wrong field
    if (Full <= 0 || Wanted < 0 || Wanted > Full * HighestMarkup || (Wanted == 0 && !Multiplies))
        throw EError(
            "Тази сума не може да се получи с отстъпка. Въведете друга сума или процент в \"ТО %\".");
    SetDiscount(Multiplies ? 100 - Wanted * 100 / Full : (Full / Wanted - 1) * 100);
}

void TDrugSaleItem::SetCard(const TCardTerms& Terms)
{
    const bool IsOfCard = Card.StandardDiscount > 0 && Discount() == Card.StandardDiscount;
    TSaleLine::SetCard(Terms);
    SetDiscount(IsOfCard ? 0 : Discount());
    CalcUnitSalePriceFromLots();
}

void TDrugSaleItem::CalcUnitSalePriceFromLots()
{
    Currency Sum;
    for (TDSDelivery& Part : FParts) {
        Part.CardDiscount = Card.StandardDiscount;
        Part.ProgrammeDiscountSum = std::min(Card.USPDiscountSum, Part.UnitSalePrice);
        Sum += (Part.UnitSalePrice - Part.ProgrammeDiscountSum) * Part.GivenQuantity();
    }
    FUnitSalePrice = FParts.empty() ? 0 : std::max(ToCents(Sum / Quantity()), Currency());
}
