#include "Src/deliveries/prices/LinePricing.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/deliveries/document/Delivery.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/suppliers/Supplier.h"
#include "Src/settings/AppGeneralOptions.h"

void TLinePricing::TakeSupplierPrice(double Price)
{
    SupplierUnitPrice = Round2(Price);
    BuyPrice = BuyPriceFromSupplierPrice();
    ProposeOverrate();
    Calculate(CalcSalePrice);
}

void TLinePricing::TakeDiscount(double Percent)
{
    if (!Delivery().IS_REBATE() || GeneralOptions->UseRabatPercentForDelItemDiscount())
        LineDiscount = Round2(Percent);
    BuyPrice = BuyPriceFromSupplierPrice();
    ProposeOverrateIfDue();
    Calculate(CalcSalePrice | (Overrate > 0 ? 0 : CalcOverrate));
}

void TLinePricing::TakeBuyPrice(double Price)
{
    BuyPrice = Price;
    if (SupplierUnitPrice == 0)
        SupplierUnitPrice = SupplierPriceFromBuyPrice();
    ProposeOverrateIfDue();
    const bool KeepSalePrice = Delivery().IsNZOK() && SalePrice > 0;
    Calculate(CalcSalePrice | (Overrate <= 0 || KeepSalePrice ? CalcOverrate : 0));
    if (!Delivery().IS_REBATE())
        LineDiscount = LineDiscountFromPrices();
}

void TLinePricing::TakeOverrate(double Percent)
{
    Overrate = Round2(Percent);
    Calculate(CalcSalePrice);
}

void TLinePricing::TakeSalePrice(double Price)
{
    SalePrice = Round2(Price);
    Overrate = OverrateFromSalePrice();
}

void TLinePricing::TakeVAT(double Percent)
{
    const double Charged = EffectiveVAT();
    VAT = Percent;
    if (EffectiveVAT() == Charged || SupplierUnitPrice == 0)
        return;
    Calculate(CalcBuyPrice);
    TakeSalePrice(SalePrice);
}

void TLinePricing::ProposeOverrate()
{
    const double Default = DefaultOverrate();
    Overrate = Default > 0 ? Default : ObtainPharmacyOverrate();
}

void TLinePricing::ProposeOverrateIfDue()
{
    if (Overrate <= 0 || GeneralOptions->UseBuyPriceForObtainingPharmOverrate())
        ProposeOverrate();
}

double TLinePricing::DefaultOverrate() const
{
    if (Delivery().IsNZOK() && !GeneralOptions->UseDeliveryPricingForNZOKDeliveries())
        return 0;
    for (const QString& Source : GeneralOptions->FreeSalePricingPriorityList().split('/'))
        if (const double Percent = SourceOverrate(Source.trimmed().toInt()); Percent > 0)
            return Percent;
    return 0;
}

double TLinePricing::SourceOverrate(int Source) const
{
    switch (Source) {
    case OfArticle:
        if (Article().MAX_OVERRATE() > 0)
            return Article().MAX_OVERRATE();
        return GetQueryValue("SELECT MAX_OVERRATE FROM ARTICLE_GROUP WHERE ID = :ID",
                             {{"ID", Article().GROUP_ID()}})
            .toDouble();
    case OfSupplier: {
        TSupplier Supplier;
        return Supplier.Load(Delivery().SUPPLIER_ID()) ? Supplier.SupplierOverrate() : 0;
    }
    case OfProducer:
        return GetQueryValue(
                   "SELECT PRODUCER_OVERRATE, PRODUCER_OVERRATE_B, PRODUCER_OVERRATE_C FROM PRODUCER WHERE ID = :ID",
                   {{"ID", Article().PRODUCER_ID()}})
            .toList()
            .value(SupplierUnitPrice < GetMaxBuyPriceLimit(1)   ? 0
                   : SupplierUnitPrice < GetMaxBuyPriceLimit(2) ? 1
                                                                : 2)
            .toDouble();
    default:
        return 0;
    }
}

QStringList TLinePricing::Warnings() const
{
    QStringList Texts;
    const auto WarnIf = [&Texts](bool Is, const char* Text) {
        if (Is)
            Texts += Text;
    };
    const Currency Sale(RoundedSalePrice());
    if (Delivery().IsNZOK()) {
        WarnIf(Article().HasFundMaxPrice() && Sale > Article().MAX_PRICE(),
               "Продажната цена е по-висока от максимално позволената според данните в номенклатурата!");
        WarnIf(Sale < Article().REINBURSEMENT(), "Продажната цена е по-ниска от реимбурсната цена!");
    } else {
        WarnIf(MinistryBasePrice > 0 && SupplierPriceAboveMax(),
               "Цената на доставчика е по-висока от пределната за доставчик!");
        WarnIf(MinistryBasePrice > Round2(SupplierUnitPrice),
               "Цената на доставчика е по-ниска от базовата цена!");
        WarnIf(RoundedSalePrice() < Round2(BuyPrice), "Продажната цена е по-ниска от покупната!");
    }
    WarnIf(Article().IS_MINISTRY_PRICE() && SalePriceAboveMax(),
           "Продажната цена е по-висока от пределната цена!");
    return Texts;
}
