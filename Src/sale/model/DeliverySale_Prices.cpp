#include "Src/sale/model/DeliverySale.h"

#include "Src/core/workstation/AppOptions.h"
#include "Src/nomenclatures/articles/ArticlePrices.h"
#include "Src/nomenclatures/lookups/DeliveryLookups.h"
#include "Src/sale/model/RetailSale.h"
#include "Src/sale/model/SaleArithmetic.h"
#include "Src/settings/AppGeneralOptions.h"

Currency TDeliverySale::OfQuantity(Currency PackPrice) const
{
    return PackPrice * GivenQuantity() / FLine->AtomicFactor();
}

Currency TDeliverySale::PriceAfter(Currency Price, double Percent) const
{
    if (Sale().DiscountMethod() == dmMathematical)
        return std::max(Price - ToCents(Price * (Percent / 100)), Currency()); // 1.01 may go off 1.005
    return HalfUpToCents(Discounted(Price, Percent, Sale().DiscountMethod()));
}

// The price of a pack after the discount.
Currency TDeliverySale::Charged(Currency PackPrice) const
{
    const TDiscountMethod Method = Sale().DiscountMethod();
    if (Method == dmMathematical)
        return PriceAfter(PackPrice, FDiscount);
    const double Price = Discounted(PackPrice, FDiscount, Method);
    if (Sale().Rounding() & srPackPrice)
        return ToCents(Currency(Price));
    const bool IsCut = Sale().SaleDate().date() >= GeneralOptions->WholeSalerRoundFixAfterDate2019();
    return HalfUpToCents(IsCut ? CutTo(1000, Price).ToDouble() : Price);
}

Currency TDeliverySale::TotalAt(Currency PackPrice, int Quantity) const
{
    return Charged(PackPrice) * Quantity / FLine->AtomicFactor();
}

// The discount that brings a pack to this price.
double TDeliverySale::DiscountFor(double PackPrice) const
{
    const double Price = FUnitSalePrice.ToDouble();
    if (Price <= 0)
        return 0;
    const double Percent = Sale().DiscountMethod() == dmMathematical ? 100 - PackPrice * 100 / Price
                                                                     : (Price / PackPrice - 1) * 100;
    return RoundPercent(Percent) == -100 ? LowestDividingDiscount : std::max(Percent, -99999.99);
}

void TDeliverySale::SetGivenQuantity(int Quantity)
{
    FGivenQuantity = Quantity;
    SetDiscount(FDiscount);
}

void TDeliverySale::SetUnitSalePrice(Currency Price)
{
    FUnitSalePrice = Price;
    FMarkup = 0;
    SetDiscount(FDiscount);
}

void TDeliverySale::TakeMarkupOff()
{
    if (FMarkup != 0)
        SetUnitSalePrice(FPriceBeforeMarkup);
}

void TDeliverySale::AddDiscount(double Percent)
{
    OwnDiscount = FDiscount;
    SetDiscount(FDiscount + Percent);
}

void TDeliverySale::TakeDiscountOff(double Percent)
{
    SetDiscount(std::max(FDiscount - Percent, FDiscount >= OwnDiscount ? OwnDiscount : 0.0));
}

void TDeliverySale::SetDiscount(double Percent)
{
    const TSale& Sale = this->Sale();
    Percent = std::min(Percent, 100.0);
    if (!GeneralOptions->AllowNegativeDiscountInSaleDeliveries())
        Percent = std::max(Percent, 0.0);
    if (Sale.DiscountMethod() != dmMathematical)
        Percent = std::max(Percent, LowestDividingDiscount);
    if (GeneralOptions->UsePosDiscountPercentRound2())
        Percent = RoundPercent(Percent);
    if (Percent >= 0.01 && Sale.ApplyPriceRules && Sale.IsVeteranSale() &&
        AppOptions->DisablePosTOForVeteranSale())
        Percent = 0;

    const bool IsByCard = HasContract(FLine->Card.Programme);
    const bool IsIgnored = !IsByCard && Sale.IsNew() && FLine->IsSaleDiscountIgnored();
    if (IsIgnored || (IsByCard && CardDiscount == 0 && Percent < 0))
        Percent = 0;

    FDiscount = Currency(Percent).ToDouble(); // rounded as the database stores it
    RenewTotal();
    if (!Sale.ApplyPriceRules || IsByCard || IsIgnored || IsFreeOfPriceLimit())
        return;
    KeepAboveMinimum();
    if (FDiscount < 0 && GeneralOptions->IncludeNegativeDiscountToSalePrice())
        MoveMarkupIntoPrice();
}

// Whether this part is exempt from the pharmacy's lowest price.
bool TDeliverySale::IsFreeOfPriceLimit() const
{
    if (!GeneralOptions->LimitSalePriceToSupplierPriceInDirectSale())
        return false;
    const int ForPromotions = GeneralOptions->SingleArticlePromOptions();
    if (ForPromotions == 1)
        return true;
    const auto Promotion =
        ForPromotions == 2 ? FLine->Article.GetPromotionForDate(Sale().SaleDate()) : std::nullopt;
    return Promotion && !Promotion->IsSalePriceLimittedToSuppPrice;
}

void TDeliverySale::KeepAboveMinimum()
{
    if (!GeneralOptions->LimitSalePriceToSupplierPriceInDirectSale())
        return;
    const Currency Minimum = GetMinimumUnitPrice();
    if (Minimum <= PriceAfter(FUnitSalePrice, FDiscount))
        return;
    if (Minimum > FUnitSalePrice) { // no discount leads up to a minimum above the price
        FUnitSalePrice = Minimum;
        FDiscount = 0;
        return RenewTotal();
    }
    // The total is not stored: it is worked out from the discount again, which gets more decimals where two
    // are too few.
    const double Exact = DiscountFor(Minimum.ToDouble());
    FDiscount = RoundPercent(Exact);
    if (Charged(FUnitSalePrice) != Minimum)
        FDiscount = Currency(Exact).ToDouble();
    RenewTotal();
}

void TDeliverySale::MoveMarkupIntoPrice()
{
    Currency Base = FUnitSalePrice;
    if (GeneralOptions->UseNegativeDiscountToBuyPriceOverrate() && BuyPrice >= Cent)
        Base = BuyPrice;
    else if (GeneralOptions->UseNegativeDiscountToSUPriceVATOverrate() && SupplierUnitPriceVAT >= Cent)
        Base = SupplierUnitPriceVAT;
    const Currency Marked = PriceAfter(Base, FDiscount);
    // The new markup comes on top of an earlier one.
    const bool IsOnTop = FMarkup != 0 && Base == FUnitSalePrice;
    if (FMarkup != 0)
        FUnitSalePrice = FPriceBeforeMarkup;
    FPriceBeforeMarkup = FUnitSalePrice;
    FMarkup = IsOnTop ? DiscountFor(Marked.ToDouble()) : FDiscount;
    FUnitSalePrice = Marked;
    if (GeneralOptions->LimitSalePriceToSupplierPriceInDirectSale())
        FUnitSalePrice = std::max(FUnitSalePrice, GetMinimumUnitPrice());
    FDiscount = 0;
    RenewTotal();
}

void TDeliverySale::SetTotalPrice(Currency Amount)
{
    if (GivenQuantity() <= 0)
        return;
    const double Total = std::max(std::abs(Amount.ToDouble()), Cent.ToDouble());
    SetDiscount(RoundPercent(DiscountFor(Total * FLine->AtomicFactor() / GivenQuantity())));
}

void TDeliverySale::SetChargedPrice(Currency Price)
{
    SetDiscount(Price == FUnitSalePrice ? 0 : DiscountFor(Price.ToDouble()));
}

void TDeliverySale::EnsureMinimumTotal()
{
    if (GivenQuantity() <= 0)
        return;
    const double PacksInOne = double(FLine->AtomicFactor()) / GivenQuantity();
    if (FUnitSalePrice < Cent)
        SetUnitSalePrice(Cent);
    if (FDiscount > 0)
        SetDiscount(100 - PacksInOne / FUnitSalePrice.ToDouble());

    // Each attempt is blunter than the one before, until one of them gives the cent.
    const Currency Price = FUnitSalePrice;
    if (FTotalPrice < Cent)
        SetUnitSalePrice(Cent * PacksInOne);
    if (FTotalPrice < Cent)
        SetUnitSalePrice(Price);
    if (FTotalPrice < Cent)
        SetTotalPrice(Cent);
    if (FTotalPrice < Cent) {
        SetDiscount(0);
        SetUnitSalePrice(Cent);
    }
}

Currency TDeliverySale::GetTotalPriceNoDiscount() const
{
    return OfQuantity(FUnitSalePrice);
}

Currency TDeliverySale::GetTotalPriceWithSaleDiscount() const
{
    const double Total = Discounted(FTotalPrice, Sale().Discount(), Sale().DiscountMethod());
    return Sale().DiscountMethod() == dmMathematical ? ToCents(Currency(Total)) : HalfUpToCents(Total);
}

Currency TDeliverySale::GetUnitPriceWithDiscount() const
{
    return GivenQuantity() == 0 ? Currency() : ToCents(FTotalPrice * FLine->AtomicFactor() / GivenQuantity());
}

Currency TDeliverySale::MinimumAbove(bool BuyPriceIsBase) const
{
    Currency Base = BuyPriceIsBase ? BuyPrice : SupplierUnitPriceVAT;
    if (Base < Cent && GeneralOptions->UsePrevSUPriceVatByRabateDelItemsPriceLimit()) // rebates cost nothing
        Base = (BuyPriceIsBase ? GetPreviousBuyPrice : GetPreviousSupplierPriceWithVAT)(
            FLine->Article.ID(), DeliveryItemID, dkFreeSale);
    return ToCents(Base * (1 + GeneralOptions->SalePriceLimitDirectSaleOverrate().ToDouble() / 100)) +
           ToCents(GeneralOptions->SalePriceLimitDirectSaleOverratePrice());
}

Currency TDeliverySale::GetMinimumUnitPrice() const
{
    return MinimumAbove(GeneralOptions->UseBuyPriceForLimitInDirectSale());
}

Currency TDeliverySale::GetMinimumTotal() const
{
    return OfQuantity(GetMinimumUnitPrice());
}

double TDeliverySale::GetOverratePercent() const
{
    const Currency Minimum = GetMinimumTotal();
    const Currency Base = Sale().DiscountMethod() == dmMathematical ? FTotalPrice : Minimum;
    return Base > 0 ? CutTo(100, (FTotalPrice - Minimum).ToDouble() * 100 / Base.ToDouble()).ToDouble() : 0;
}

void TDeliverySale::SetOfferedPrice(Currency LotPrice)
{
    const TArticle& Article = FLine->Article;
    const auto Promotion = Article.GetPromotionForDate(Sale().SaleDate());
    const Currency Usual = UsualSalePrice(Article, LotPrice);
    if (!Promotion || Promotion->SalePrice <= 0)
        return SetUnitSalePrice(Usual);
    const int ForPromotions = GeneralOptions->SingleArticlePromOptions();
    const bool IsLimited =
        GeneralOptions->LimitSalePriceToSupplierPriceInDirectSale() &&
        (ForPromotions == 0 || (ForPromotions == 2 && Promotion->IsSalePriceLimittedToSuppPrice));
    const Currency Price =
        IsLimited ? std::max(Promotion->SalePrice, MinimumAbove(false)) : Promotion->SalePrice;
    SetUnitSalePrice(Usual > 0 ? std::min(Price, Usual) : Price); // no promotion makes goods dearer
}

void TDeliverySale::ApplyCard()
{
    const TCardTerms& Card = FLine->Card;
    const bool IsOfCard = CardDiscount > 0 && FDiscount == CardDiscount;
    const double Own = IsOfCard ? FLine->CalculateDefaultDiscount() : FDiscount;
    const Currency FullPrice = FUnitSalePrice + ProgrammeDiscountSum;
    CardDiscount = Card.StandardDiscount;
    ProgrammeDiscountSum =
        std::clamp(Card.USPDiscountSum, Currency(), std::max(FullPrice - Cent, Currency()));
    FUnitSalePrice = FullPrice - ProgrammeDiscountSum;
    SetDiscount(CardDiscount > 0 ? std::max(Own, CardDiscount) : Own);
}

Currency TDeliverySale::GetCardDiscountSum() const
{
    return Sale().DiscountMethod() == dmMathematical ? OfQuantity(ProgrammeDiscountSum) : Currency();
}
