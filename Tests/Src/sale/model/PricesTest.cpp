#include "Src/counter/document/InvoiceTotals.h"
#include "Src/fiscal/receipts/Receipt.h"
#include "Src/sale/entry/SaleDiscounts.h"
#include "Tests/Src/sale/model/OwnGoods.h"

#include <QRandomGenerator>

using SalePrices = TOwnGoodsTest;

TEST_F(SalePrices, SaleRowsReceiptAndInvoiceAgreeToTheCent)
{
    struct TSold {
        int Article;
        const char* Quantity = "1";
        double Discount = 0;
    };
    const int At12 = Stocked("12"), At999 = Stocked("9.99"), At997 = Stocked("9.97");
    const int Tablets = Stocked("10", 30), Milk = Stocked("10.90", 1, 9);
    const int TwoLots = NewArticle(3);
    NewLot(TwoLots, 1, 1);
    NewLot(TwoLots, 30, 2);
    const struct {
        int Method;
        double Discount;
        bool IsVeteran;
        QList<TSold> Lines;
        const char *Total, *Base;
    } Cases[] = {
        {1, 0, false, {{At12, "1", 20}}, "9.60", "8.00"},
        {1, 0, false, {{Stocked("1.10"), "1", 5}}, "1.04", "0.87"}, // the discount is rounded, not the price
        {0, 0, false, {{At12, "1", 20}}, "10.00", "8.33"},
        {1, 10, false, {{At999}}, "8.99", "7.49"},
        {2, 10, false, {{At999}}, "9.08", "7.57"},
        {1, 25, false, {{At997}}, "7.48", "6.23"},
        {1, 25, true, {{At997}}, "7.47", "6.22"},
        {1, 0, false, {{Stocked("10.005")}, {Stocked("20.004")}}, "30.01", "25.01"},
        {1, 5, false, {{Tablets, "1/7", 10}, {Milk, "2"}}, "31.26", "27.79"},
        {1, 0, false, {{TwoLots, "0/2"}}, "1.00", "0.83"},
    };
    for (const auto& Case : Cases) {
        SCOPED_TRACE(Case.Total);
        const auto Sale = NewSale();
        Sale->SetDiscountMethodNumber(Case.Method);
        Sale->SetDiscount(Case.Discount);
        Sale->SetIsVeteranSale(Case.IsVeteran);
        for (const TSold& Line : Case.Lines)
            Sell(*Sale, Line.Article, Line.Quantity, Line.Discount);
        Sale->Save();
        for (const auto Stored = Loaded(Sale->ID()); const TSale* Each : {Sale.get(), Stored.get()}) {
            EXPECT_EQ(Each->GetTotalPrice(), Leva(Case.Total));
            EXPECT_EQ(Each->GetTotalPriceNoVAT(), Leva(Case.Base));
            EXPECT_EQ(Each->Receipt().Total, Leva(Case.Total));
            EXPECT_EQ(InvoiceTotals(*Each).Groups.GetTotal(&TInvoiceTotalsVATGroupInfo::TaxBase),
                      Leva(Case.Base));
            EXPECT_EQ(InvoiceTotals(*Each).Groups.GetTotal(&TInvoiceTotalsVATGroupInfo::VATAmount),
                      Leva(Case.Total) - Leva(Case.Base));
            if (Case.Lines.size() == 1) {
                EXPECT_EQ(Each->Items[0].PatientTotalPrice(), Leva(Case.Total));
            }
        }
    }
}

TEST_F(SalePrices, KeepTheRoundingThatTheyWerePaidWith)
{
    const int Cream = Stocked("2.37"); // costs 2.214953 after the discount
    for (const auto& [RoundsPackPrice, Total] : {std::pair(true, "2.22"), {false, "2.21"}}) {
        General.SetUseRnd2ForMerchantRoundInDirectSale(RoundsPackPrice);
        General.Save();
        const auto Sale = NewSale();
        Sale->SetDiscountMethod(dmCommercial);
        Sell(*Sale, Cream, "1", 7);
        Sale->Save();
        General.SetUseRnd2ForMerchantRoundInDirectSale(!RoundsPackPrice);
        General.Save();
        EXPECT_EQ(Sale->GetTotalPrice(), Leva(Total));
        EXPECT_EQ(Loaded(Sale->ID())->GetTotalPrice(), Leva(Total));
        EXPECT_EQ(There(QString("SELECT TOTAL FROM SP_SALE_TOTAL(%1)").arg(Sale->ID())).value<Currency>(),
                  Leva(Total));
    }
}

TEST_F(SalePrices, ACentOfRoundingIsNoVATOnGoodsThatHaveNone)
{
    const auto Sale = NewSale();
    for (const double VAT : {20, 20, 20, 0})
        Sell(*Sale, Stocked("2", 3, VAT), "0/1"); // 0.6667 each, rounded to 0.67
    const TInvoiceTotals Totals = InvoiceTotals(*Sale);
    EXPECT_EQ(Totals.Groups.GetTotal(&TInvoiceTotalsVATGroupInfo::VATAmount), Totals.VAT());
    const auto Free = std::ranges::find(Totals.Groups.Groups(), 0, &TInvoiceTotalsVATGroupInfo::VATRate);
    EXPECT_EQ(Free->VATAmount, 0);
}

TEST_F(SalePrices, EachRateHasOnTheInvoiceWhatItHasOnTheReceipt)
{
    QRandomGenerator Dice(5);
    for (int No = 0; No < 20; ++No) {
        const auto Sale = NewSale();
        for (const int VAT : {20, 9, 20, 9})
            Sell(*Sale, Stocked(qPrintable(QString::number(Dice.bounded(1, 999) / 100.0)), 1, VAT));
        Sale->SetDiscount(7.5);
        const TReceiptSource Source = Sale->Receipt();
        const TReceipt Receipt(Source, EReceiptDevice::N18);
        const TInvoiceTotals Totals = InvoiceTotals(*Sale);
        for (const TInvoiceTotalsVATGroupInfo& Group : Totals.Groups.Groups())
            EXPECT_EQ(Group.Total,
                      std::ranges::find(Receipt.TaxGroups, Group.VATRate, &TTaxGroupInfo::VAT)->Total);
    }
}

TEST_F(SalePrices, ASumTakenOffIsTakenOffToTheCent)
{
    for (const int Method : {1, 2}) {
        const auto Sale = NewSale();
        Sale->SetDiscountMethodNumber(Method);
        Sell(*Sale, Stocked("4987.65"));
        AddDiscountSum(*Sale, Leva("123.45"));
        Sale->Save();
        for (const auto Stored = Loaded(Sale->ID()); const TSale* Each : {Sale.get(), Stored.get()})
            EXPECT_EQ(Each->GetTotalPrice(), Leva("4864.20"));
    }
}

TEST_F(SalePrices, AllThatIsToBePaidCanBeTakenOff)
{
    const auto Sale = NewSale();
    Sell(*Sale, Stocked("12.34"));
    Sale->SetDiscountMethod(dmCommercial);
    EXPECT_REFUSAL(AddDiscountSum(*Sale, Leva("12.34")), "отстъпката е най-много половината")
        << "what is left, divided";
    Sale->SetDiscountMethod(dmMathematical);
    EXPECT_REFUSAL(AddDiscountSum(*Sale, Leva("12.35")), "Отстъпката е най-много сумата за плащане");
    AddDiscountSum(*Sale, Leva("12.34"));
    EXPECT_EQ(Sale->GetTotalPrice(), Currency());
}

TEST_F(SalePrices, GoodsGivenAwayCostNothing)
{
    const auto Sale = NewSale();
    TSaleItem& Line = Sell(*Sale, Stocked("10.005"));
    Line.SetDiscount(100);
    EXPECT_EQ(Line.GetTotalPrice(), Currency());
}

TEST_F(SalePrices, TheReceiptHasALineForEachLotOrEachArticle)
{
    const int Article = NewArticle(10);
    NewLot(Article, 5, 10);
    NewLot(Article, 50, 20);
    const auto Sale = NewSale();
    Sell(*Sale, Article, "1/2", 10);
    QList<TReceiptLine> Lines = Sale->Receipt().Lines;
    ASSERT_EQ(Lines.size(), 2);
    EXPECT_EQ(std::tuple(Lines[1].Quantity, Lines[1].Gross, Lines[1].Total),
              std::tuple(7, Leva("14"), Leva("12.60")));

    Options->AdvancedOptions()->SetUseGroupedBySaleItemTickets(true);
    Lines = Sale->Receipt().Lines;
    ASSERT_EQ(Lines.size(), 1);
    EXPECT_EQ(std::tuple(Lines[0].QuantityText, Lines[0].Gross, Lines[0].Total),
              std::tuple("1/2", Leva("19"), Leva("17.10")));
}

TEST_F(SalePrices, ValuesOutOfBoundsAreBounded)
{
    const auto Sale = NewSale();
    for (const auto& [Typed, Kept] : {std::pair{12.345, 12.35}, {150, 100}, {-5, 5}}) {
        Sale->SetDiscount(Typed);
        EXPECT_DOUBLE_EQ(Sale->Discount(), Kept);
    }
    TDeliverySale& Part = Sell(*Sale, Stocked("10")).DeliverySales[0];
    Part.SetDiscount(150);
    EXPECT_EQ(Part.TotalPrice(), 0);
    Part.SaleItem().EnsureMinimumTotal();
    EXPECT_EQ(Part.TotalPrice(), Leva("0.01"));
    Part.SetUnitSalePrice(10);
    Part.SetTotalPrice(0);
    EXPECT_EQ(std::pair(Part.Discount(), Part.TotalPrice()), std::pair(99.9, Leva("0.01")));
    Part.SetTotalPrice(20);
    EXPECT_EQ(Part.TotalPrice(), 10);

    General.SetAllowNegativeDiscountInSaleDeliveries(true);
    Part.SetTotalPrice(20);
    EXPECT_DOUBLE_EQ(Part.Discount(), -99.99);
    General.SetIncludeNegativeDiscountToSalePrice(true);
    Part.SetDiscount(-10);
    EXPECT_EQ(std::pair(Part.Discount(), Part.UnitSalePrice()), std::pair(0.0, Currency(11)));

    General.SetAllowNegativeDiscountInSale(true);
    Sale->SetDiscountMethod(dmCommercial);
    Sale->SetDiscount(-100);
    EXPECT_EQ(Sale->GetTotalPrice(), 110000);
}

TEST_F(SalePrices, NoWayLeadsBelowTheLowestPriceAndAStoredSaleKeepsItsOwn)
{
    General.SetLimitSalePriceToSupplierPriceInDirectSale(true);
    const int Article = NewArticle();
    NewLot(Article, 5, 700, Leva("611.11"));
    const auto Sale = NewSale();
    TDeliverySale& Part = Sell(*Sale, Article).DeliverySales[0];
    const std::function<void()> Ways[] = {
        [&] { Part.SetDiscount(50); }, [&] { Part.SetTotalPrice(100); }, [&] { Part.SetUnitSalePrice(500); },
        [&] { Part.SetUnitSalePrice(Leva("0.01")); }, [&] { Part.SetUnitSalePrice(0); }};
    for (const auto& Lower : Ways) {
        Part.SetDiscount(0);
        Lower();
        EXPECT_EQ(Sale->GetTotalPrice(), Leva("611.11"));
        Sale->Save();
        General.SetSalePriceLimitDirectSaleOverrate(10);
        EXPECT_EQ(Loaded(Sale->ID())->GetTotalPrice(), Leva("611.11"));
        General.SetSalePriceLimitDirectSaleOverrate(0);
    }
}

TEST_F(SalePrices, TheDefaultDiscountIsTheBestThatApplies)
{
    const auto Sale = NewSale();
    TSaleItem& Line = Sell(*Sale, Stocked("10"));
    Line.Article.SetDEFAULT_DISCOUNT(2);
    EXPECT_EQ(Line.CalculateDefaultDiscount(), 2);
    General.SetSALE_STANDARD_DISCOUNT(1);
    EXPECT_EQ(Line.CalculateDefaultDiscount(), 1);
    Sale->Customer.SetDiscount(4);
    EXPECT_EQ(Line.CalculateDefaultDiscount(), 4);
    General.SetUseCustomerGroupArticlesPricing(true);
    Sale->Customer.SetCustomerGroupID(2);
    Change(
        "INSERT INTO CUST_GROUP_ARTICLE (ID, CUSTOMER_GROUP_ID, ARTICLE_ID, DISCOUNT) VALUES (-1, 2, :ID, 6)",
        {{"ID", Line.Article.ID()}});
    EXPECT_EQ(Line.CalculateDefaultDiscount(), 6);
    General.SetUseCustomerGroupArticlesPricing(false);
    Sale->Customer.SetBarcode("7700001");
    Line.Article.SetGROUP_ID(3); // this kind of card has 7 per cent for this group
    EXPECT_EQ(Line.CalculateDefaultDiscount(), 7);
    Sale->Customer.SetDiscount(-3);
    General.SetNegativeCustomerDiscountPriority(true);
    EXPECT_EQ(Line.CalculateDefaultDiscount(), -3);
    Line.Article.SetDO_NOT_USE_CLIENT_CARD_DISCOUNT(true);
    EXPECT_EQ(Line.CalculateDefaultDiscount(), 1);

    Line.Article.SetDO_NOT_USE_CLIENT_CARD_DISCOUNT(false);
    TArticlePromotion& Promotion = Line.Article.Promotions.Add();
    Promotion.SetSTART_DATE(N18Now().addDays(-1));
    Promotion.SetDISCOUNT_PERCENT(5);
    Promotion.SetIS_HARD_DISCOUNT_PERCENT(true);
    General.SetArticlePromotionDiscountLimitationOptions(2);
    EXPECT_EQ(Line.CalculateDefaultDiscount(), 5);
}

TEST_F(SalePrices, GoByTheHourOfTheFirstArticle)
{
    const auto Sale = NewSale();
    const QDateTime Opened = N18Now().addSecs(-3 * 3600);
    Sale->SetSaleDate(Opened);
    Sell(*Sale, Stocked("10"));
    const QDateTime Begun = Sale->SaleDate();
    EXPECT_GT(Begun, Opened.addSecs(3600));
    Sale->SetSaleDate(Begun.addSecs(-60));
    Sell(*Sale, Stocked("10"));
    EXPECT_EQ(Sale->SaleDate(), Begun.addSecs(-60));
}

TEST_F(SalePrices, APartOfAPackLosesItsDiscountAndTheAdditionalOneComesAndGoes)
{
    General.SetIgnoreSaleDiscountWhenQuantityIsLessThan(true);
    General.SetAdditionalDiscountDirectSale(5);
    const auto Sale = NewSale();
    const TSaleItem& Part = Sell(*Sale, Stocked("10", 10), "0/9", 3);
    const TSaleItem& Pack = Sell(*Sale, Stocked("10", 10), "1", 3);
    TSaleItem& Entered = Sale->EditItem();
    Entered.SetArticle(Stocked("10"));
    Entered.SetQuantityVisual("1");
    Entered.DistributeAutomatically();
    Sale->SetAdditionalDiscountAdded(5);
    EXPECT_EQ(std::tuple(Part.GetDiscount(), Pack.GetDiscount(), Entered.GetDiscount()),
              std::tuple(0.0, 8.0, 5.0));
    Sale->SetAdditionalDiscountAdded(0);
    EXPECT_EQ(std::pair(Pack.GetDiscount(), Entered.GetDiscount()), std::pair(3.0, 0.0));
}

TEST_F(SalePrices, WhatTheLowestPriceHeldBackOfTheAdditionalDiscountDoesntComeOff)
{
    General.SetLimitSalePriceToSupplierPriceInDirectSale(true);
    General.SetAdditionalDiscountDirectSale(5);
    const auto Sale = NewSale();
    const int Article = NewArticle();
    NewLot(Article, 10, 10, 9); // at most a tenth can be taken off
    const TSaleItem& Line = Sell(*Sale, Article, "1", 8);
    ASSERT_EQ(Line.GetDiscount(), 8);
    Sale->SetAdditionalDiscountAdded(5);
    EXPECT_EQ(Line.GetDiscount(), 10);
    Sale->SetAdditionalDiscountAdded(0);
    EXPECT_EQ(Line.GetDiscount(), 8);
}

TEST_F(SalePrices, ACardLowersThePriceOnceHoweverOftenItIsApplied)
{
    const auto Sale = NewSale();
    TSaleItem& Line = Sell(*Sale, Stocked("10"), "2");
    for (const auto& [Granted, Total] :
         {std::pair{3, "14"}, {3, "14"}, {12, "0.02"}, {12, "0.02"}, {0, "20"}}) {
        Line.SetCard({.Programme = cpMerz, .USPDiscountSum = Granted, .MaxPackQuantity = 1});
        EXPECT_EQ(Line.GetTotalPrice(), Leva(Total));
    }
    EXPECT_FALSE(Line.IsWithinMaxPackQuantity());
}

TEST_F(SalePrices, AnotherDiscountMethodLeavesWhatTheCustomerPays)
{
    General.SetAllowNegativeDiscountInSaleDeliveries(true);
    const auto Sale = NewSale();
    for (const double Percent : {0.0, 10.0, 33.33, -99.98}) {
        TSaleItem& Line = Sell(*Sale, Stocked("17"), "1", Percent);
        const Currency Before = Line.GetTotalPrice();
        for (const int Method : {0, 1, 0, 1}) {
            Sale->ChangeDiscountMethod(TDiscountMethod(Method));
            EXPECT_EQ(Line.GetTotalPrice(), Before) << Percent << " % by method " << Method;
        }
    }
    Sell(*Sale, Stocked("1700"));
    Sale->SetDiscountAsIs(12.3456);
    const Currency Agreed = Sale->GetTotalPrice();
    Sale->ChangeDiscountMethod(dmMathematical); // paying with points does this, too
    EXPECT_EQ(Sale->GetTotalPrice(), Agreed);

    const TSaleItem& Cheap = Sell(*Sale, Stocked("17"), "1", 60);
    EXPECT_THROW(Sale->ChangeDiscountMethod(dmCommercial),
                 EError); // by division, no discount can halve a price
    EXPECT_EQ(std::pair(Sale->DiscountMethod(), Cheap.GetTotalPrice()),
              std::pair(dmMathematical, Leva("6.80")));
}

TEST_F(SalePrices, ACardCountsForTheFirstLotsAndForThoseThatJoinLater)
{
    const auto Sale = NewSale();
    const int Article = Stocked("10");
    TSaleItem& Line = Sale->EditItem();
    Line.SetArticle(Article);
    Line.SetCard({.Programme = cpMerz, .USPDiscountSum = 3});
    Line.SetQuantityVisual("1");
    Line.DistributeQuantity();
    EXPECT_EQ(Line.GetTotalPrice(), 7);
    Line.SetCard({});
    EXPECT_EQ(Line.GetTotalPrice(), 10);
}
