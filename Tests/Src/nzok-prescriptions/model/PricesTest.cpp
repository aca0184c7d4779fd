#include "Platform/grid/Grid.h"
#include "Src/counter/document/InvoiceTotals.h"
#include "Tests/Src/nzok-prescriptions/OwnMedicines.h"

#include <QLabel>

#include <gmock/gmock-matchers.h>

// A pack of thirty costs at most 10. The fund pays 4 of that. The pharmacy has bought the pack at 8.
class PrescriptionPrices : public TOwnMedicinesTest {
protected:
    static auto Prices(const TPrescriptionItem& Line)
    {
        return std::pair(Line.UnitSalePrice().ToDouble(), Line.UnitReimbursationPrice().ToDouble());
    }
    static void MarkStorned(int SaleID)
    {
        Change("UPDATE OR INSERT INTO N18_SALE (ID, IS_STORNED) VALUES (:ID, 'T')", {{"ID", SaleID}});
    }

    const int Medicine = NewMedicine("10", "4", 30);
    const int Lot = NewLot(Medicine, {.Units = 60, .SupplierPrice = 8, .SalePrice = 9});
    const std::unique_ptr<TPrescription> Rp = NewPrescription();
};

TEST_F(PrescriptionPrices, APriceBelowTheFundsIsRaisedOrLowersTheFunds)
{
    TPrescriptionItem& Line = Prescribe(*Rp, Medicine, 30);
    const auto PricedAt3 = [&](const TRecalculation& How) {
        Line.SetUnitReimbursationPrice(4);
        Line.SetUnitSalePrice(3);
        Rp->Recalculate(How);
        return Prices(Line);
    };
    Answers.Click("Yes");
    EXPECT_EQ(PricedAt3({}), std::pair(4.0, 4.0));
    Answers.Click("No");
    EXPECT_EQ(PricedAt3({.ItemIndex = 0}), std::pair(3.0, 3.0));
    EXPECT_EQ(PricedAt3({.AskRaisePrice = false}), std::pair(3.0, 3.0));
    EXPECT_EQ(PricedAt3({.ItemIndex = 1}), std::pair(3.0, 4.0)) << "another line is being edited";
    Answers.Click("OK");
    EXPECT_EQ(PricedAt3({.WarnOnly = true}), std::pair(3.0, 4.0));
    EXPECT_THAT(Answers.Last(), testing::HasSubstr("Позиция: " + Line.Article.NZOK_CODE().toStdString()));

    Line.Article.SetPRODUCT_GROUP_ID(2);
    Line.Article.SetMEDICAL_ARTICLE_TYPE_ID(5);
    EXPECT_EQ(PricedAt3({}), std::pair(3.0, 3.0)) << "supplies for a pump, without a question";
}

TEST_F(PrescriptionPrices, APriceAboveTheMaximumIsLowered)
{
    TPrescriptionItem& Line = Prescribe(*Rp, Medicine, 30);
    const auto PricedAt12 = [&] {
        Line.SetUnitSalePrice(12);
        Rp->Recalculate();
        return Rp->PatientTotal();
    };
    Answers.Click("No");
    EXPECT_EQ(PricedAt12(), 8);
    EXPECT_THAT(Answers.Last(), testing::ContainsRegex("Текуща цена: 12.00 +Максимална цена: 10.00"));
    Answers.Click("Yes");
    EXPECT_EQ(PricedAt12(), 6);

    General.SetDoNotAskForPrescrSalePriceChange(true);
    EXPECT_EQ(PricedAt12(), 6);
    Line.Article.SetPRODUCT_GROUP_ID(2);
    EXPECT_EQ(PricedAt12(), 8) << "no medicine";
    General.SetNZOKLimitPricesOnlyForMedArticles(false);
    EXPECT_EQ(PricedAt12(), 6);
    Rp->SetSaleDate(QDate(2012, 11, 15).endOfDay());
    EXPECT_EQ(PricedAt12(), 8);
}

TEST_F(PrescriptionPrices, TheFundsPriceIsThatOfTheSalesDayAndOnlyAnEditedLineTakesItAnew)
{
    SetFundData(Medicine, "REINBURSEMENT_OLD = 3");
    General.SetNZOKLastUpdateDrugs(QDate(2026, 3, 20).startOfDay());
    Rp->SetSaleDate(QDate(2026, 3, 15).endOfDay());
    const TPrescriptionItem& Line = Prescribe(*Rp, Medicine, 30);
    EXPECT_EQ(Rp->ReimbursationTotal(), 3);
    Rp->SetSaleDate(QDate(2026, 3, 16).startOfDay());
    Rp->Recalculate({.ItemIndex = 1});
    EXPECT_EQ(Line.UnitReimbursationPrice(), 3);
    Rp->Recalculate({.ForceReload = true});
    EXPECT_EQ(Rp->ReimbursationTotal(), 4);
}

TEST_F(PrescriptionPrices, TheDefaultPriceIsThePharmacysTheLotsOrTheMaximum)
{
    NewLot(Medicine, {.Units = 30, .SalePrice = 6});
    TPrescriptionItem& Line = Prescribe(*Rp, Medicine, 90);
    Line.Article.SetDEFAULT_NZOK_SALE_PRICE(7);
    const auto Default = [&] {
        Line.SetUnitSalePrice(0);
        Line.SetDefaultUnitSalePrice();
        return Line.UnitSalePrice();
    };
    General.SetPRESCR_DEF_PRICE_FROM_DELS(true);
    General.SetPRESCR_QNT_DISTRIBUTE_TYPE(0);
    EXPECT_EQ(Default(), 10);
    General.SetPRESCR_QNT_DISTRIBUTE_TYPE(1);
    EXPECT_EQ(Default(), 8); // two packs cost 9, and one 6
    General.SetUseStrictDefaultNZOKSalePrice(true);
    EXPECT_EQ(Default(), 7);
    Line.SetCard({.Programme = cpPfizer, .USPDiscountSum = Leva("0.5")});
    EXPECT_EQ(Default(), Leva("6.5"));
}

TEST_F(PrescriptionPrices, ACardGivesNoMoreThanThePriceFallsBy)
{
    TPrescriptionItem& Line = Prescribe(*Rp, Medicine, 60);
    Answers.Click("Yes"); // the discount ends at what the fund pays
    Line.SetCard({.Programme = cpPfizer, .USPDiscountSum = 7});
    EXPECT_EQ(std::tuple(Line.UnitSalePrice(), Line.TotalCardDiscountSum()),
              std::tuple(Currency(4), Currency(12)));
}

TEST_F(PrescriptionPrices, DiscountsStayWithinTheirBounds)
{
    TPrescriptionItem& Line = Prescribe(*Rp, Medicine, 60, 150);
    EXPECT_EQ(Line.Discount(), 100);
    Line.SetDiscount(-12);
    General.SetAdditionalDiscountNZOK(5);
    Rp->SetAdditionalDiscountAdded(5);
    EXPECT_EQ(Line.Discount(), 17);
    Line.SetDiscount(3);
    Rp->SetAdditionalDiscountAdded(0);
    EXPECT_EQ(Line.Discount(), 0);
    Line.Card = {.Programme = cpPfizer, .StandardDiscount = 10};
    Line.SetDiscount(5);
    EXPECT_EQ(Line.Discount(), 10);
}

TEST_F(PrescriptionPrices, ThePatientCanBeGivenTheBuyPrice)
{
    TPrescriptionItem& Line = Prescribe(*Rp, Medicine, 60);
    for (const auto& [AtCost, Pays] : {std::pair{true, "8"}, {false, "9.6"}}) { // 2 x (8 - 4); 2 x 8 x 6 / 10
        General.SetAllowNZOKPosDiscountForSUPriceVat(AtCost);
        Line.SetPatientPriceFromBuyPrice();
        Rp->Recalculate();
        EXPECT_EQ(Rp->PatientTotal(), Leva(Pays));
    }
}

TEST_F(PrescriptionPrices, NoDiscountTakesThePriceBelowWhatTheLotCost)
{
    General.SetLimitSalePriceToSupplierPriceInSaleNZOK(true);
    const struct {
        int Method;
        double OfLine, OfAll;
        const char *Markup, *Pays;
    } Cases[] = {
        {1, 20, 0, "0", "4.8"}, {1, 50, 0, "0", "4"},  {2, 90, 0, "0", "4"},    {1, 50, 0, "10", "4.8"},
        {1, 0, 50, "0", "4"},   {2, 0, 90, "0", "4"},  {1, 50, 0, "50", "6"},   {1, 0, 10, "50", "6"},
        {1, 50, 20, "0", "4"},  {1, 50, 60, "0", "4"}, {1, 100, 100, "0", "4"},
    };
    for (const auto& Case : Cases) {
        SCOPED_TRACE(&Case - Cases);
        General.SetSalePriceLimitSaleNZOKOverrate(Leva(Case.Markup));
        const auto Limited = NewPrescription();
        Limited->SetDiscountMethodNumber(Case.Method);
        Limited->SetDiscount(Case.OfAll);
        Prescribe(*Limited, Medicine, 30, Case.OfLine);
        EXPECT_EQ(Limited->PatientTotal(), Leva(Case.Pays));
        Limited->Recalculate();
        EXPECT_EQ(Limited->PatientTotal(), Leva(Case.Pays)) << "the amounts follow from the discounts";
    }
}

TEST_F(PrescriptionPrices, GoodsGivenAsARebateAreHeldToThePriceOfTheLotBefore)
{
    General.SetLimitSalePriceToSupplierPriceInSaleNZOK(true);
    LeaveInLots(0, "ID = :ID", {{"ID", Lot}});
    NewLot(Medicine, {.Units = 30, .SupplierPrice = 0});
    for (const bool ByBuyPrice : {false, true})
        for (const auto& [LooksBack, Pays] : {std::pair(true, 4), {false, 3}}) {
            General.SetUseBuyPriceForLimitInSaleNZOK(ByBuyPrice);
            General.SetUsePrevSUPriceVatByRabateDelItemsPriceLimit(LooksBack);
            const auto Limited = NewPrescription();
            Prescribe(*Limited, Medicine, 30, 50);
            EXPECT_EQ(Limited->PatientTotal(), Pays);
        }
}

TEST_F(PrescriptionPrices, AStoredPrescriptionKeepsItsDiscountsWhenTheLimitComesLater)
{
    Rp->SetDiscount(50);
    Prescribe(*Rp, Medicine, 30, 50);
    Rp->Save();
    General.SetLimitSalePriceToSupplierPriceInSaleNZOK(true);
    EXPECT_EQ(LoadPrescription(Rp->ID())->PatientTotal(), Leva("1.5"));
}

TEST_F(PrescriptionPrices, AStomaGetsOnlyWhatIsLeftOfItsThirtyDays)
{
    const int Bags = StockedMedicine("100", "100", 10), Plates = StockedMedicine("30", "30");
    const auto Earlier = [&](int DaysAgo, int Units, const char* MKB) {
        const auto Other = NewPrescription();
        Other->SetSaleDate(N18Now().addDays(-DaysAgo));
        Prescribe(*Other, Bags, Units, 0, MKB);
        Other->Save();
        return Other->ID();
    };
    Earlier(29, 5, "Z43.2"); // half a pack, for which the fund paid 50
    Earlier(30, 10, "Z43.2");
    Earlier(1, 10, "I10");
    MarkStorned(Earlier(1, 10, "Z43.3"));

    Prescribe(*Rp, Plates, 1, 0, "z43.3").CheckOstomyReimbursementLimit();
    TPrescriptionItem& Line = Prescribe(*Rp, Bags, 12, 0, "Z43.5");
    Line.CheckOstomyReimbursementLimit(); // 50 + 30 + 120 is exactly the limit

    Give(Line, 21);
    Answers.Click("No"); // the other stoma isn't asked about
    Line.CheckOstomyReimbursementLimit();
    EXPECT_THAT(Answers.Last(), testing::ContainsRegex("реимбурсация 80.00 лв. по мкб-та Z43.2 и Z43.3"));
    EXPECT_EQ(Rp->ReimbursationTotal(), 240);
    Answers.Click("Yes");
    Line.CheckOstomyReimbursementLimit();
    EXPECT_EQ(Line.UnitReimbursationPrice(), Leva("57.14"));
    EXPECT_EQ(std::pair(Rp->ReimbursationTotal(), Rp->PatientTotal()),
              std::pair(Leva("149.99"), Leva("90.01")));
}

TEST_F(PrescriptionPrices, TheTaxBaseFollowsTheRatesOfTheLines)
{
    Rp->SetDiscount(10);
    Prescribe(*Rp, Medicine, 60);
    TInvoiceTotals Totals = InvoiceTotals(*Rp);
    EXPECT_EQ(std::tuple(Totals.Net, Totals.TaxBase, Totals.Total), std::tuple(10, 9, Leva("10.8")));
    Prescribe(*Rp, StockedMedicine("20.90", "10", 1, 9), 1);
    Totals = InvoiceTotals(*Rp);
    EXPECT_EQ(std::tuple(Totals.Net, Totals.TaxBase, Totals.Total), std::tuple(20, 18, Leva("20.61")));
}

TEST_F(PrescriptionPrices, TheWindowAddsUpThePatientsDayAtBuyPrices)
{
    AppOptions->SetSaleNZOKBuyPriceTotalKoef(1.5);
    const int Cheap = StockedMedicine("10", "5"); // bought for less than the fund pays
    const auto Earlier = [&](int DaysAgo) {
        const auto Other = NewPrescription();
        Other->SetSaleDate(N18Now().addDays(-DaysAgo));
        Prescribe(*Other, Medicine, 10);
        Prescribe(*Other, Cheap, 1);
        Other->Save();
        return Other->ID();
    };
    Earlier(0);
    Earlier(1);
    MarkStorned(Earlier(0));
    Prescribe(*Rp, Medicine, 15);
    Rp->Save();
    Give(Rp->GetItem(0), 30); // the sum has the changed quantity, and only once

    Answers.Do([](TForm& Window) {
        TDataSet& Rows = *Find<TGrid>(Window, "dgrdSaleNZOKCustomerTotals")->DataSet();
        QStringList Sums;
        for (int Row = 0; Row < Rows.RowCount(); ++Row)
            for (const char* Field : {"TOTAL_BUY_PRICE", "TOTAL_REIMB_PRICE"})
                Sums += Rows.Value(Row, Field).value<Currency>().ToString();
        EXPECT_EQ(Sums.join(' '), "2 6.33 6 4");
        EXPECT_THAT(Find<QLabel>(Window, "lblTotalData")->text().toStdString(),
                    testing::ContainsRegex("18.33"));
        Find<TAction>(Window, "acClose")->Execute();
    });
    Rp->ShowBuyPriceTotals();
}

TEST_F(PrescriptionPrices, AtBuyPricesACardCountsWhereItIsSetAndAFreeMedicineNever)
{
    TPrescriptionItem& Line = Prescribe(*Rp, Medicine, 60);
    Line.SetCard({.Programme = cpPfizer, .StandardDiscount = 10});
    const auto Totals = [this] {
        Rp->CalcBuyPriceTotals();
        return std::pair(Rp->PatientBuyPriceTotal().ToDouble(), Rp->ReimbBuyPriceTotal().ToDouble());
    };
    EXPECT_EQ(Totals(), std::pair(8.0, 8.0));
    AppOptions->AdvancedOptions()->SetIncludePfizerDiscountInPrescBuyPriceTotal(true);
    EXPECT_EQ(Totals(), std::pair(7.2, 8.0));
    Line.Article.SetIS_FREE(true);
    EXPECT_EQ(Totals(), std::pair(0.0, 0.0));
}
