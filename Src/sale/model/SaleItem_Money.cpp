#include "Src/sale/model/SaleItem.h"

#include "Src/customers/discounts/CardTypes.h"
#include "Src/sale/model/RetailSale.h"
#include "Src/sale/model/SaleArithmetic.h"
#include "Src/settings/AppGeneralOptions.h"

Currency TSaleItem::GetTotalPriceNotRounded() const
{
    return SumOf(DeliverySales, &TDeliverySale::TotalPrice);
}

Currency TSaleItem::GetTotalPrice() const
{
    return ToCents(GetTotalPriceNotRounded());
}

Currency TSaleItem::TotalPriceNoDiscount() const
{
    return ToCents(SumOf(DeliverySales, &TDeliverySale::GetTotalPriceNoDiscount));
}

Currency TSaleItem::UnitPriceWithPosDiscount() const
{
    return Quantity() == 0 ? Currency() : ToCents(GetTotalPriceNotRounded() * AtomicFactor() / Quantity());
}

Currency TSaleItem::PatientTotalPrice() const
{
    const double Total = Discounted(GetTotalPrice(), Sale().Discount(), Sale().DiscountMethod());
    return Sale().IsVeteranSale() && Sale().DiscountMethod() == dmMathematical ? CutTo(100, Total)
                                                                               : HalfUpToCents(Total);
}

Currency TSaleItem::RZOKTotalPrice() const
{
    return std::max(GetTotalPrice() - PatientTotalPrice(), Currency());
}

void TSaleItem::EnsureMinimumTotal()
{
    if (DeliverySales.Count() > 0 && GetTotalPrice() < Cent)
        DeliverySales[0].EnsureMinimumTotal();
}

double TSaleItem::GetDiscount() const
{
    return DeliverySales.Count() > 0 ? DeliverySales[0].Discount() : 0;
}

void TSaleItem::SetDiscount(double Percent)
{
    for (TDeliverySale& Part : DeliverySales)
        Part.SetDiscount(RoundPercent(Percent));
    SetModified(true);
}

double TSaleItem::CalculateDefaultDiscount() const
{
    const TCustomer& Customer = Sale().Customer;
    const auto Promotion = Article.GetPromotionForDate(Sale().SaleDate());
    double Percent = Promotion ? Promotion->DiscountPercent : 0;
    const int ForPromotions = GeneralOptions->ArticlePromotionDiscountLimitationOptions();
    if (Promotion && (ForPromotions == 1 || (ForPromotions == 2 && Promotion->IsHardDiscountPercent)))
        return Percent;

    if (Percent == 0)
        Percent = GeneralOptions->SALE_STANDARD_DISCOUNT().ToDouble();
    if (Percent == 0)
        Percent = Article.DEFAULT_DISCOUNT();
    if (Percent == 0)
        Percent = Article.GetGroupDefaultDiscount();

    if (GeneralOptions->UseCustomerGroupArticlesPricing()) {
        const double OfGroup = Article.GetCustomerGroupDiscount(Customer.CustomerGroupID());
        if (std::abs(OfGroup) > 0.001 && GeneralOptions->UseStrictCustomerGroupDiscount())
            return OfGroup;
        Percent = std::max(Percent, OfGroup);
    }
    if (Article.DO_NOT_USE_CLIENT_CARD_DISCOUNT())
        return Percent;

    if (!Customer.Barcode().isEmpty()) {
        Percent = std::max(Percent, Article.GetGroupCardDiscount());
        if (const int CardType = FindCardTypeByBarcode(Customer.Barcode()); CardType > 0)
            Percent = std::max(Percent, GetCardTypeGroupDiscount(CardType, Article.GROUP_ID()));
    }
    if (Customer.Discount() < 0 && GeneralOptions->NegativeCustomerDiscountPriority())
        return Customer.Discount();
    return std::max(Percent, Customer.Discount());
}

bool TSaleItem::IsSaleDiscountIgnored() const
{
    if (!GeneralOptions->IgnoreSaleDiscountWhenQuantityIsLessThan() || Quantity() <= 0 ||
        GeneralOptions->SoldQuantityLimitForIgnoringSaleDiscount() * AtomicFactor() <= Quantity())
        return false;
    const QTime From = GeneralOptions->IgnoringSaleDiscountBeforeTime();
    const QTime To = GeneralOptions->IgnoringSaleDiscountAfterTime();
    const QTime Time = Sale().SaleDate().time();
    return !GeneralOptions->EnableSaleDiscountIgnorationPeriod() || From == To || Time < From || Time > To;
}

void TSaleItem::ApplyIgnoredSaleDiscount()
{
    if (!IsSaleDiscountIgnored())
        return;
    for (TDeliverySale& Part : DeliverySales)
        if (Part.Discount() != 0)
            Part.SetDiscount(0);
}

void TSaleItem::SetCard(const TCardTerms& Terms)
{
    TSaleLine::SetCard(Terms);
    for (TDeliverySale& Part : DeliverySales)
        Part.ApplyCard();
    SetModified(true);
}
