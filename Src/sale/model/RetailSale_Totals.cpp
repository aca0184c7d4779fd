#include "Src/sale/model/RetailSale.h"

#include "Src/counter/document/InvoiceTotals.h"
#include "Src/sale/model/SaleArithmetic.h"
#include "Src/settings/AppGeneralOptions.h"

void TSale::SetDiscount(const double& Percent)
{
    double Value = RoundPercent(std::clamp(Percent, -99999.99, 100.0));
    if (!GeneralOptions->AllowNegativeDiscountInSale())
        Value = std::min(std::abs(Value), 100.0);
    else if (DiscountMethod() != dmMathematical)
        Value = std::max(Value, LowestDividingDiscount);
    SetDiscountAsIs(Value);
}

QList<TSaleItem*> TSale::LinesWithWorkingOne() const
{
    QList<TSaleItem*> All;
    for (TSaleItem& Line : Items)
        All << &Line;
    if (EditItem().HasArticle())
        All << &EditItem();
    return All;
}

void TSale::ChangeDiscountMethod(TDiscountMethod Method)
{
    std::vector<std::pair<TDeliverySale*, Currency>> Charged;
    for (const TSaleItem* Line : LinesWithWorkingOne())
        for (TDeliverySale& Part : Line->DeliverySales) {
            DiscountBy(Method, Part.Discount()); // raises before anything is changed
            Charged.push_back({&Part, Part.ChargedPrice()});
        }
    TSaleDocument::ChangeDiscountMethod(Method);
    for (const auto& [Part, Price] : Charged)
        Part->SetChargedPrice(Price);
    SetModified(true);
}

void TSale::SetAdditionalDiscountAdded(const double& Percent)
{
    FAdditionalDiscountAdded = Percent;
    const double Usual = GeneralOptions->AdditionalDiscountDirectSale().ToDouble();
    for (const TSaleItem* Line : LinesWithWorkingOne())
        for (TDeliverySale& Part : Line->DeliverySales)
            Percent > 0.01 ? Part.AddDiscount(Percent) : Part.TakeDiscountOff(Usual);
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

Currency TSale::GetTotalPriceWith(const TSaleItem& Next) const
{
    const TSaleItem* Present = FindItemByArticleID(Next.Article.ID());
    return WithSaleDiscount(GetItemsTotal() + Next.GetTotalPrice() -
                            (Present ? Present->GetTotalPrice() : Currency()));
}

Currency TSale::GetTotalPriceNoDiscount() const
{
    return SumOf(Items, &TSaleItem::TotalPriceNoDiscount);
}

Currency TSale::GetTotalPriceNoDiscountWith(const TSaleItem& Next) const
{
    const TSaleItem* Present = FindItemByArticleID(Next.Article.ID());
    return GetTotalPriceNoDiscount() + Next.TotalPriceNoDiscount() -
           (Present ? Present->TotalPriceNoDiscount() : Currency());
}

Currency TSale::GetTotalPriceNoVAT() const
{
    return TaxBaseOf(*this, TaxedAmounts(*this), GetTotalPrice());
}
