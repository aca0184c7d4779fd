#include "Src/sale/model/RetailSale.h"

#include "Platform/values/Format.h"
#include "Src/sale/model/SaleArithmetic.h"
#include "Src/settings/AppGeneralOptions.h"

constexpr int StandardVAT = 20;

void TSale::SetDiscount(const double& Percent)
{
    double Value = RoundPercent(std::clamp(Percent, -99999.99, 100.0));
    if (!GeneralOptions->AllowNegativeDiscountInSale())
        Value = std::min(std::abs(Value), 100.0);
    else if (DiscountMethod() != 1)
        Value = std::max(Value, LowestDividingDiscount);
    SetDiscountAsIs(Value);
}

void TSale::SetAdditionalDiscountAdded(const double& Percent)
{
    FAdditionalDiscountAdded = Percent;
    const double Usual = GeneralOptions->AdditionalDiscountDirectSale().ToDouble();
    for (const TSaleItem& Line : Items)
        for (TDeliverySale& Part : Line.DeliverySales)
            Part.SetDiscount(Percent > 0.01 ? Part.Discount() + Percent
                                            : std::max(Part.Discount() - Usual, 0.0));
    SetModified(true);
}

Currency TSale::WithSaleDiscount(Currency Amount) const
{
    const double Exact = Discounted(Amount, Discount(), DiscountMethod());
    return IsVeteranSale() ? CutTo(100, Exact) : ToCents(Currency(Exact));
}

Currency TSale::GetItemsTotal() const
{
    return SumOf(Items, &TSaleItem::GetTotalPrice);
}

Currency TSale::GetTotalPrice() const
{
    return WithSaleDiscount(GetItemsTotal());
}

Currency TSale::GetTotalPriceNoDiscount() const
{
    return SumOf(Items, &TSaleItem::TotalPriceNoDiscount);
}

bool TSale::HasNonStandardVATRate() const
{
    for (const TSaleItem& Line : Items)
        for (const TDeliverySale& Part : Line.DeliverySales)
            if (Part.VAT != StandardVAT)
                return true;
    return false;
}

bool TSale::CalcIsTaxed() const
{
    Check(IsNew(), "Whether a sale is taxed is settled before it is stored");
    return GeneralOptions->IS_TAX_REGISTERED() && !HasZeroVATItems();
}

Currency TSale::GetTotalPriceNoVAT() const
{
    if (!HasNonStandardVATRate()) {
        const Currency Total = GetTotalPrice();
        return Total - ToCents(Total * StandardVAT / (100 + StandardVAT));
    }
    Currency Base;
    bool HasVAT = false;
    for (const TSaleItem& Line : Items)
        for (const TDeliverySale& Part : Line.DeliverySales) {
            Base += Part.TotalPrice() / (1 + Part.VAT / 100);
            HasVAT = HasVAT || Part.VAT > 0;
        }
    return HasVAT ? WithSaleDiscount(Base) : GetTotalPrice(); // the roundings of the lines are no VAT
}

TInvoiceTotalsVATGroupsInfo TSale::VATGroups() const
{
    TInvoiceTotalsVATGroupsInfo Groups;
    Groups.InitFromVATLevels();
    for (const TSaleItem& Line : Items)
        for (const TDeliverySale& Part : Line.DeliverySales)
            Groups.AddAmountWithVAT(Part.TotalPrice(), Part.VAT);
    Groups.ApplyDiscount([this](Currency Amount) { return WithSaleDiscount(Amount); });
    Groups.RemoveEmptyGroups();
    const Currency Total = GetTotalPrice(), Base = GetTotalPriceNoVAT();
    Groups.ReconcileAll(Total - Base, Base, Total);
    return Groups;
}

TTwoColumnsDataContainer TSale::GetTotalsText() const
{
    const Currency Base = GetTotalPriceNoVAT();
    Currency Net = Base;
    if (Discount() != 0) {
        Net = 0;
        for (const TSaleItem& Line : Items)
            for (const TDeliverySale& Part : Line.DeliverySales)
                Net += Line.PrintedTotal(Part) * 100 / (Part.VAT + 100);
    }
    const auto Money = [](Currency Amount) { return Format("%m", {ToCents(Amount)}); };
    TTwoColumnsDataContainer Text;
    Text.Add("Обща стойност:", Money(Net));
    Text.Add("Обща ТО:", HasZeroVATItems() || !IsTaxed() ? FormatFloat("0.##", Discount()) + "%"
                                                         : Money(ToCents(Net) - Base));
    VATGroups().FillTwoColumns(Text);
    Text.Add("Сума за плащане:", Money(GetTotalPrice()));
    return Text;
}
