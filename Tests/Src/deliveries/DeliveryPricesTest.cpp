#include "Src/deliveries/prices/DeliveryPrices.h"

#include "Tests/Src/deliveries/Goods.h"

using DeliveryPrices = TGoodsTest;

TEST_F(DeliveryPrices, FollowTheSuppliersDiscountMethodBothWays)
{
    const struct {
        int Supplier;
        bool Taxed;
        double Line, Whole, Buy;
    } Cases[] = {{Multiplying, true, 5, 2, 11.172}, {Multiplying, false, 5, 2, 9.31},
                 {Dividing, true, 5, 2, 11.2},      {Dividing, true, 25, 0, 9.6},
                 {Dividing, true, 100, 0, 0},       {Multiplying, true, 100, 0, 0}};
    for (const auto& Case : Cases) {
        TDelivery Delivery;
        Head(Delivery, Case.Supplier);
        Delivery.SetIS_TAXED(Case.Taxed);
        Delivery.SetSUPPLIER_DISCOUNT(Case.Whole);
        TDeliveryPriceCalculation Prices(Delivery);
        Prices.SupplierUnitPrice = 10;
        Prices.LineDiscount = Case.Line;
        Prices.Calculate(CalcBuyPrice);
        EXPECT_EQ(Currency(Prices.BuyPrice), Currency(Case.Buy));
        EXPECT_NEAR(Prices.LineDiscountFromPrices(), Case.Line, 0.05);
        EXPECT_EQ(Prices.SupplierPriceFromBuyPrice(), Case.Buy > 0 ? 10 : 0);
    }
}

TEST_F(DeliveryPrices, OfStoredLinesKeepTheVATThatWasInvoiced)
{
    TDelivery Delivery;
    Head(Delivery);
    Line(Delivery, Tablets, 10, "T1").VAT = 20;
    Delivery.Save();
    Change("UPDATE ARTICLE SET VAT = 9");
    Delivery.LoadByDocumentNo(Delivery.DOCUMENT_NO());
    const auto Reprice = [&](double Discount, bool IsTaxed) {
        Delivery.SetSUPPLIER_DISCOUNT(Discount);
        Delivery.SetIS_TAXED(IsTaxed);
        RepriceItems(Delivery);
        return std::pair(Delivery.Items[0].VAT, Delivery.Items[0].BUY_PRICE);
    };
    EXPECT_EQ(Reprice(10, true), std::pair(20.0, Currency(10.8)));
    EXPECT_EQ(Reprice(0, false), std::pair(0.0, Currency(10)));
    EXPECT_EQ(Reprice(0, true), std::pair(9.0, Currency(10.9))) << "it had none: now it gets that of today";
}

TEST_F(DeliveryPrices, KnowTheLimitsOfTheMinistry)
{
    General.SetIS_TAX_REGISTERED(true);
    const struct {
        double Base;
        bool Taxed;
        double Delivery, Sale;
    } Cases[] = {{5, true, 5.45, 7.86},   {250, true, 265, 354},          {149, true, 157.94, 221.71},
                 {150, true, 159, 226.8}, {214.29, true, 229.29, 311.15}, {5, false, 6.45, 7.55}};
    for (const auto& Case : Cases) {
        TDelivery Delivery;
        Delivery.SetIS_TAXED(Case.Taxed);
        TDeliveryPriceCalculation Prices(Delivery);
        Prices.MinistryBasePrice = Case.Base;
        EXPECT_EQ(Round2(Prices.MaxDeliveryPrice()), Case.Delivery);
        Prices.SalePrice = Case.Sale;
        EXPECT_FALSE(Prices.SalePriceAboveMax()) << Case.Base;
        Prices.SalePrice += 0.01;
        EXPECT_TRUE(Prices.SalePriceAboveMax()) << Case.Base;
    }
}

TEST_F(DeliveryPrices, ComeFromTheSourceThatTheSettingsName)
{
    General.SetSALE_PRICE_CALC_TYPE(1);
    General.SetOVERRATE_NZOK_GROUP_B(10);
    General.SetUseSalePriceSourceForNZOKHandDelivery(true);
    General.SetAdditionalPriceToDeliverySalePriceNZOK(2);
    TDelivery Delivery(dkNZOK);
    Head(Delivery);
    const auto Price = [&](int Source, Currency Max) {
        General.SetAD_NZOK_PRICE_SOURCE(Source);
        Syrup.SetMAX_PRICE(Max);
        TDeliveryPriceCalculation Prices(Delivery);
        Prices.SetArticle(Syrup);
        Prices.SupplierUnitPrice = 10;
        Prices.Calculate(CalcBuyPrice | CalcOverrate | CalcSalePrice);
        EXPECT_NEAR(12 * (1 + Prices.Overrate / 100), Prices.SalePrice, 0.001);
        return Prices.RoundedSalePrice();
    };
    EXPECT_EQ(Price(2, 20), 13.2) << "no earlier lot: by the overrate";
    General.SetLimitDelPriceCalcSaleNZOKToArticleMaxPrice(true);
    EXPECT_EQ(Price(2, 13), 13);
    EXPECT_EQ(Price(2, 0), 13.2) << "the fund has set none";
    Syrup.SetDEFAULT_NZOK_SALE_PRICE(16);
    EXPECT_EQ(Price(3, 20), 16);
    EXPECT_EQ(Price(3, 15), 15);
    EXPECT_EQ(Price(4, 20), 14);

    General.SetADNZUseHardOverratePrescrArtsBuyPrice(true);
    General.SetADNZHardOverratePrescrArtsBuyPrice(12);
    General.SetADNZHardOverratePrescrArtsOverrateAmount(1);
    EXPECT_EQ(Price(4, 20), 14);
    Syrup.SetWITH_PRESCRIPTION_ONLY(true);
    EXPECT_EQ(Price(4, 20), 13);
    General.SetADNZUseZeroOverrateForFullyPaid(true);
    Syrup.SetIS_FULLY_PAID(true);
    EXPECT_EQ(Price(4, 20), 12);
}

TEST_F(DeliveryPrices, OfRebatesFollowTheMethodToo)
{
    for (const auto& [Supplier, Rebate] : {std::pair{Multiplying, 5}, {Dividing, 4}}) {
        TDelivery Delivery;
        Head(Delivery, Supplier);
        Delivery.SetIS_REBATE(true);
        Line(Delivery, Tablets, 20, "R").REBATE = 25;
        EXPECT_EQ(Delivery.GetRebateAmount(), Currency(Rebate));
    }
}
