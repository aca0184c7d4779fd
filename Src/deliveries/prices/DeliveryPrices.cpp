#include "Src/deliveries/prices/DeliveryPrices.h"

#include "Library/values/Rounding.h"
#include "Src/deliveries/document/Delivery.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/articles/ArticlePrices.h"
#include "Src/nomenclatures/suppliers/Supplier.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

constexpr double NoPrice = 0.001;    // counts as no price, as does anything below
constexpr double FixedOverrate = 30; // leva on a dear medicine, in place of a percentage

double Plus(double Percent)
{
    return 1 + Percent / 100;
}

double Minus(double Percent)
{
    return 1 - Percent / 100;
}

} // namespace

double Round2(double Value)
{
    return RoundCurrencyTo2(rmHalfUp, Currency(Value)).ToDouble();
}

TDeliveryPriceCalculation::TDeliveryPriceCalculation(const TDelivery& Delivery)
    : SupplierTaxed(Delivery.IS_TAXED()),
      DeliveryDiscount(Delivery.SUPPLIER_DISCOUNT()),
      PriceAsAutomatic(Delivery.IsAutomatic()),
      FDelivery(Delivery)
{
    TSupplier Supplier;
    DiscountMultiply = !Supplier.Load(Delivery.SUPPLIER_ID()) || Supplier.DiscountMethod() == dmMathematical;
}

const TArticle& TDeliveryPriceCalculation::Article() const
{
    Check(FArticle, "This price needs an article");
    return *FArticle;
}

void TDeliveryPriceCalculation::SetArticle(const TArticle& Article)
{
    FArticle = &Article;
    VAT = Article.VAT();
    MinistryBasePrice = Article.IS_MINISTRY_PRICE() ? Article.BASE_PRICE().ToDouble() : 0;
    MaxPrice = FDelivery.IsNZOK() ? Article.MAX_PRICE().ToDouble() : -1;
}

void TDeliveryPriceCalculation::ResetValues()
{
    SupplierUnitPrice = LineDiscount = BuyPrice = Overrate = SalePrice = 0;
}

void TDeliveryPriceCalculation::ReadFrom(const TDeliveryItem& Line)
{
    SupplierUnitPrice = Line.SUPPLIER_UNIT_PRICE.ToDouble();
    LineDiscount = Line.SUPPLIER_DISCOUNT;
    BuyPrice = Line.BUY_PRICE.ToDouble();
    Overrate = Line.OVERRATE;
    SalePrice = Line.SALE_PRICE.ToDouble();
    if (Line.ID > 0 && Line.VAT > 0)
        VAT = Line.VAT;
}

void TDeliveryPriceCalculation::WriteTo(TDeliveryItem& Line) const
{
    Line.SUPPLIER_UNIT_PRICE = Currency(Round2(SupplierUnitPrice));
    Line.SUPPLIER_DISCOUNT = Round2(LineDiscount);
    Line.VAT = EffectiveVAT();
    Line.BUY_PRICE = Currency(BuyPrice);
    Line.OVERRATE = Round2(Overrate);
    Line.SALE_PRICE = Currency(RoundedSalePrice());
}

void TDeliveryPriceCalculation::Calculate(int Steps)
{
    if (Steps & CalcBuyPrice)
        BuyPrice = BuyPriceFromSupplierPrice();
    if (Steps & CalcOverrate) {
        if (Overrate != 0) {
            Overrate = OverrateFromSalePrice();
            return;
        }
        Overrate = ObtainPharmacyOverrate();
        if (Overrate == 0)
            Overrate = OverrateFromSalePrice();
    }
    const double FromSource = Steps & CalcSalePrice ? SalePriceFromSource() : 0;
    if (Steps & CalcSalePrice)
        SalePrice = FromSource > 0 ? FromSource : SalePriceFromOverrate();
    if (FromSource > 0 || MaxPrice > -1)
        Overrate = OverrateFromSalePrice();
}

double TDeliveryPriceCalculation::BuyPriceFromSupplierPrice() const
{
    if (DiscountMultiply)
        return Plus(EffectiveVAT()) * Minus(DeliveryDiscount) *
               Round2(SupplierUnitPrice * Minus(LineDiscount));
    if (LineDiscount == 100 || DeliveryDiscount == 100)
        return 0;
    return Plus(EffectiveVAT()) * Round2(SupplierUnitPrice / Plus(LineDiscount)) / Plus(DeliveryDiscount);
}

double TDeliveryPriceCalculation::SupplierPriceFromBuyPrice() const
{
    const double Net = BuyPrice / Plus(EffectiveVAT());
    if (!DiscountMultiply)
        return Round2(Plus(LineDiscount) * Round2(Net * Plus(DeliveryDiscount)));
    if (LineDiscount == 100 || DeliveryDiscount == 100)
        return 0;
    return Round2(Round2(Net / Minus(DeliveryDiscount)) / Minus(LineDiscount));
}

double TDeliveryPriceCalculation::LineDiscountFromPrices() const
{
    const double Net = BuyPrice / Plus(EffectiveVAT());
    if (Net == 0)
        return MinistryBasePrice > 0 || SupplierUnitPrice > 0 ? 100 : 0;
    if (!DiscountMultiply)
        return qMax(0.0, SupplierUnitPrice * 100 / (Net * Plus(DeliveryDiscount)) - 100);
    const double Full = SupplierUnitPrice * Minus(DeliveryDiscount);
    return Full == 0 ? 0 : qMax(0.0, 100 - Net * 100 / Full);
}

double TDeliveryPriceCalculation::ObtainPharmacyOverrate() const
{
    const TAppGeneralOptions& G = *GeneralOptions;
    const double Price = G.UseBuyPriceForObtainingPharmOverrate() ? BuyPrice : SupplierUnitPrice;
    int Group = 0;
    while (Group < 3 && Price > GetMaxBuyPriceLimit(Group))
        ++Group;
    const Currency Free[] = {G.OVERRATE_GROUP_A(), G.OVERRATE_GROUP_B(), G.OVERRATE_GROUP_C(),
                             G.OVERRATE_GROUP_D()};
    const Currency Fund[] = {G.OVERRATE_NZOK_GROUP_A(), G.OVERRATE_NZOK_GROUP_B(), G.OVERRATE_NZOK_GROUP_C(),
                             G.OVERRATE_NZOK_GROUP_D()};
    return (MaxPrice > -1 ? Fund : Free)[Group].ToDouble();
}

double TDeliveryPriceCalculation::GetMaxBuyPriceLimit(int Group) const
{
    const TAppGeneralOptions& G = *GeneralOptions;
    const Currency Taxed[] = {G.MaxBuyPriceFromTaxRegSuppForMinGroupA(),
                              G.MaxBuyPriceFromTaxRegSuppForMinGroupB(),
                              G.MaxBuyPriceFromTaxRegSuppForMinGroupC()};
    const Currency Untaxed[] = {G.MaxBuyPriceFromNonTaxRegSuppForMinGroupA(),
                                G.MaxBuyPriceFromNonTaxRegSuppForMinGroupB(),
                                G.MaxBuyPriceFromNonTaxRegSuppForMinGroupC()};
    return Group < 0 || Group > 2 ? 0 : (SupplierTaxed ? Taxed : Untaxed)[Group].ToDouble();
}

double TDeliveryPriceCalculation::SupplierPriceWithVAT() const
{
    return Plus(EffectiveVAT()) * SupplierUnitPrice;
}

// The price to which the pharmacy adds its overrate.
double TDeliveryPriceCalculation::OverrateBase() const
{
    return SalePriceFromBuyPrice || GeneralOptions->SALE_PRICE_CALC_TYPE() == 1 ? BuyPrice
                                                                                : SupplierPriceWithVAT();
}

double TDeliveryPriceCalculation::OverrateFromSalePrice() const
{
    if (BuyPrice == 0 || SalePrice == 0 || OverrateBase() == 0 || Round2(SalePrice) == Round2(BuyPrice))
        return 0;
    return (SalePrice / OverrateBase() - 1) * 100;
}

double TDeliveryPriceCalculation::SalePriceFromOverrate() const
{
    const double Price = Plus(Overrate) * OverrateBase();
    return GeneralOptions->LimitDelPriceCalcSaleNZOKToArticleMaxPrice() ? CappedForNZOK(Price) : Price;
}

double TDeliveryPriceCalculation::CappedForNZOK(double Price) const
{
    return MaxPrice <= 0 || (Price > NoPrice && Price < MaxPrice) ? Price : MaxPrice;
}

double TDeliveryPriceCalculation::SourcePrice(EPriceSource Source) const
{
    const TAppGeneralOptions& G = *GeneralOptions;
    const bool IsNZOK = FDelivery.IsNZOK();
    if (Source == EPriceSource::Supplier) {
        const Currency Addition = IsNZOK ? G.AdditionalPriceToDeliverySalePriceNZOK()
                                         : G.AdditionalPriceToDeliverySalePriceDirectSale();
        return CappedForNZOK(Round2(SupplierPriceWithVAT()) + Addition.ToDouble());
    }
    double Price = 0;
    bool TakeLast = Source == EPriceSource::LastLot;
    if (Source == EPriceSource::Article) {
        Price =
            (IsNZOK ? Article().DEFAULT_NZOK_SALE_PRICE() : Article().DEFAULT_DIRECT_SALE_PRICE()).ToDouble();
        TakeLast = Price < NoPrice && (IsNZOK ? G.CheckDelLastPricesAfterDefPricesNZOK()
                                              : G.CheckDelLastPricesAfterDefPricesFreeSale());
    }
    if (TakeLast)
        Price = GetArticleLastDeliveryPrices(Article().ID(), FDelivery.DeliveryKind()).SalePrice.ToDouble();
    return Price > 0 ? CappedForNZOK(Price) : 0;
}

double TDeliveryPriceCalculation::SalePriceFromSource() const
{
    const TAppGeneralOptions& G = *GeneralOptions;
    const EPriceSource Source = G.PriceSource(FDelivery.IsNZOK());
    if (PriceAsAutomatic)
        return Source == EPriceSource::Supplier ? SourcePrice(Source) : 0;
    if (!(FDelivery.IsNZOK() ? G.UseSalePriceSourceForNZOKHandDelivery()
                             : G.UseSalePriceSourceForFreeHandDelivery()))
        return 0;
    return HardOverratePrice(SourcePrice(Source));
}

double TDeliveryPriceCalculation::HardOverratePrice(double Price) const
{
    const TAppGeneralOptions& G = *GeneralOptions;
    const bool IsNZOK = FDelivery.IsNZOK();
    if ((IsNZOK ? G.ADNZUseZeroOverrateForFullyPaid() : G.ADDSUseZeroOverrateForFullyPaid()) &&
        Article().IS_FULLY_PAID())
        return Round2(SupplierPriceWithVAT());
    const bool IsOn =
        IsNZOK ? G.ADNZUseHardOverratePrescrArtsBuyPrice() : G.ADDSUseHardOverratePrescrArtsBuyPrice();
    const Currency From =
        IsNZOK ? G.ADNZHardOverratePrescrArtsBuyPrice() : G.ADDSHardOverratePrescrArtsBuyPrice();
    const Currency Amount =
        IsNZOK ? G.ADNZHardOverratePrescrArtsOverrateAmount() : G.ADDSHardOverratePrescrArtsOverrateAmount();
    return IsOn && Article().WITH_PRESCRIPTION_ONLY() && Currency(BuyPrice) >= From
               ? OverrateBase() + Amount.ToDouble()
               : Price;
}

double TDeliveryPriceCalculation::MarginPercent() const
{
    if (BuyPrice == 0)
        return SalePrice > 0 ? 100 : 0;
    return qMax(0.0, (SalePrice - BuyPrice) / BuyPrice * 100);
}

double TDeliveryPriceCalculation::WithSaleVAT(double Amount) const
{
    return Amount * Plus(GeneralOptions->IS_TAX_REGISTERED() ? EffectiveVAT() : 0);
}

double TDeliveryPriceCalculation::MaxDeliveryPrice() const
{
    return GetMaxDeliveryPrice(Currency(MinistryBasePrice)).ToDouble() +
           (SupplierTaxed ? 0 : VAT / 100 * MinistryBasePrice);
}

double TDeliveryPriceCalculation::MaxSalePrice() const
{
    const TAppGeneralOptions& G = *GeneralOptions;
    const Currency Base(MinistryBasePrice);
    const Currency Percent = Base <= G.UpperLimitPriceGroupA()   ? G.MaxPharmacyOverrateForMinistryGroupA()
                             : Base <= G.UpperLimitPriceGroupB() ? G.MaxPharmacyOverrateForMinistryGroupB()
                             : Base <= G.UpperLimitPriceGroupC() ? G.MaxPharmacyOverrateForMinistryGroupC()
                                                                 : G.MaxPharmacyOverrateForMinistryGroupD();
    const double Margin = Base >= 150 ? FixedOverrate : Percent.ToDouble() / 100 * MinistryBasePrice;
    return Round2(Plus(EffectiveVAT()) * MaxDeliveryPrice() + WithSaleVAT(Margin));
}

double TDeliveryPriceCalculation::DefaultMaxSalePrice() const
{
    const bool IsDear = Overrate > 0 && OverrateBase() > (SupplierTaxed ? 192.6 : 190.5);
    return Round2(IsDear ? OverrateBase() + WithSaleVAT(FixedOverrate)
                         : Plus(ObtainPharmacyOverrate()) * OverrateBase());
}

double TDeliveryPriceCalculation::MaxSalePriceOrDefault() const
{
    return MinistryBasePrice > 0 ? MaxSalePrice() : DefaultMaxSalePrice();
}

bool TDeliveryPriceCalculation::SupplierPriceAboveMax() const
{
    return Round2(SupplierUnitPrice) > Round2(MaxDeliveryPrice());
}

bool TDeliveryPriceCalculation::SalePriceAboveMax() const
{
    return RoundedSalePrice() > MaxSalePriceOrDefault();
}

void RepriceItems(TDelivery& Delivery)
{
    TDeliveryPriceCalculation Prices(Delivery);
    for (TDeliveryItem& Item : Delivery.Items) {
        Prices.VAT = Item.ARTICLE_VAT;
        Prices.ReadFrom(Item);
        Prices.Calculate(CalcBuyPrice);
        Item.VAT = Prices.EffectiveVAT();
        Item.BUY_PRICE = Currency(Prices.BuyPrice);
        Item.OVERRATE = Round2(Prices.OverrateFromSalePrice());
        Item.IsModified = Delivery.ItemsChanged = true;
    }
}
