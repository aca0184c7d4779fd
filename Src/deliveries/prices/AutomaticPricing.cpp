#include "Src/deliveries/prices/AutomaticPricing.h"

#include "Src/deliveries/document/Delivery.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/articles/ArticlePrices.h"
#include "Src/nomenclatures/suppliers/Supplier.h"
#include "Src/settings/AppGeneralOptions.h"

TAutomaticPricing::TAutomaticPricing(const TDelivery& Delivery) : TLinePricing(Delivery)
{
    PriceAsAutomatic = true;
    if (TSupplier Supplier; Supplier.Load(Delivery.SUPPLIER_ID()))
        FSupplierOverrate = Supplier.SupplierOverrate();
}

EPriceSource TAutomaticPricing::PriceSource() const
{
    if (KeepsGivenPrices)
        return EPriceSource::File;
    return GeneralOptions->PriceSource(Delivery().IsNZOK());
}

bool TAutomaticPricing::TakesPricesFromFile() const
{
    return PriceSource() == EPriceSource::File;
}

TPriceSourceType TAutomaticPricing::CalculateItemPrices(TDeliveryItem& Lot, const TArticle& Article,
                                                        bool IsPriceTyped)
{
    SetArticle(Article);
    ResetValues();
    Lot.VAT = EffectiveVAT();
    if (!BuyPriceHasVAT)
        Lot.BUY_PRICE = Lot.BUY_PRICE * (1 + Lot.VAT / 100);
    SupplierUnitPrice = Lot.SUPPLIER_UNIT_PRICE.ToDouble();
    BuyPrice = Lot.BUY_PRICE.ToDouble();
    Lot.SUPPLIER_DISCOUNT = Round2(LineDiscountFromPrices());

    FFilePrice = Lot.SALE_PRICE.ToDouble();
    ChooseSalePrice(IsPriceTyped ? EPriceSource::File : PriceSource(), IsPriceTyped);
    ApplySalePriceLimit();
    if (const double Hard = HardOverratePrice(RoundedSalePrice()); Round2(Hard) != RoundedSalePrice()) {
        Take(Hard, psPrescriptionRules);
        ApplySalePriceLimit();
    }
    Lot.OVERRATE = Round2(Overrate);
    Lot.SALE_PRICE = Currency(RoundedSalePrice());
    return FFrom;
}

void TAutomaticPricing::ChooseSalePrice(EPriceSource Source, bool IsPriceTyped)
{
    const TAppGeneralOptions& G = *GeneralOptions;
    const bool IsNZOK = Delivery().IsNZOK();
    switch (Source) {
    case EPriceSource::File:
        return Take(FFilePrice, IsPriceTyped ? psTyped : psFile);
    case EPriceSource::Overrate:
        return PriceByOverrate();
    case EPriceSource::LastLot:
        Take(LastSalePrice(), psLastPrice);
        if (SalePrice <= 0)
            Take(FFilePrice, psFile);
        break;
    case EPriceSource::Article:
        Take(
            (IsNZOK ? Article().DEFAULT_NZOK_SALE_PRICE() : Article().DEFAULT_DIRECT_SALE_PRICE()).ToDouble(),
            psDefaultPrice);
        if (SalePrice < 0.001 && (IsNZOK ? G.CheckDelLastPricesAfterDefPricesNZOK()
                                         : G.CheckDelLastPricesAfterDefPricesFreeSale()))
            Take(LastSalePrice(), psLastPrice);
        break;
    case EPriceSource::Supplier:
        Calculate(CalcSalePrice);
        FFrom = psHardOverrate;
        return;
    default:
        Take(FFilePrice, psFile);
    }
    if (SalePrice <= 0)
        PriceByOverrate();
}

void TAutomaticPricing::Take(double Price, TPriceSourceType From)
{
    SalePrice = Price;
    Overrate = OverrateFromSalePrice();
    FFrom = From;
}

void TAutomaticPricing::PriceByOverrate()
{
    SalePrice = 0;
    FFrom = ChooseOverrate();
    Calculate(CalcSalePrice | (FFrom == psPriceGroups ? CalcOverrate : 0));
    if (RoundedSalePrice() < 0.001 && GeneralOptions->UseLastSalePriceForRabatDeliveries())
        Take(LastSalePrice(), psLastPrice);
}

TPriceSourceType TAutomaticPricing::ChooseOverrate()
{
    const bool ForAllKinds = GeneralOptions->UseDeliveryPricingForNZOKDeliveries();
    for (const QString& Code : GeneralOptions->FreeSalePricingPriorityList().split('/')) {
        const int Source = Code.trimmed().toInt();
        if (!ForAllKinds &&
            (Source == OfArticle ? Delivery().DeliveryKind() != dkFreeSale : Delivery().IsNZOK()))
            continue;
        Overrate = Source == OfSupplier ? FSupplierOverrate : Round2(SourceOverrate(Source));
        if (Overrate > 0)
            return Source == OfSupplier           ? psSupplier
                   : Source == OfProducer         ? psProducer
                   : Article().MAX_OVERRATE() > 0 ? psArticle
                                                  : psGroup;
    }
    Overrate = 0;
    return psPriceGroups;
}

// Medicines that the fund pays in full may not cost more than the file says, if it says anything.
void TAutomaticPricing::ApplySalePriceLimit()
{
    if (Delivery().IsNZOK() && !TakesPricesFromFile() &&
        GeneralOptions->LimitSalePriceToADelItemSalePrice() && Article().IS_FULLY_PAID() && FFilePrice > 0 &&
        FFilePrice < RoundedSalePrice())
        Take(FFilePrice, psCappedByFile);
}

double TAutomaticPricing::LastSalePrice() const
{
    return GetArticleLastDeliveryPrices(Article().ID(), Delivery().DeliveryKind()).SalePrice.ToDouble();
}
