#include "Src/special-sales/drugs/DrugSale.h"
#include "Src/core/N18Mode.h"
#include "Src/counter/document/InvoiceTotals.h"
#include "Src/counter/saving/SaleEditNoFrm.h"
#include "Src/counter/saving/SaleInvoice.h"
#include "Src/counter/saving/SaleSaving.h"
#include "Src/fiscal/documents/Cents.h"
#include "Src/sale/corrections/SaleCorrection.h"
#include "Src/sale/model/SaleArithmetic.h"
#include "Src/special-sales/drugs/DrugSaleLaunchers.h"
#include "Tests/Src/report-catalogue/Printed.h"
#include "Tests/Src/sale/model/OwnGoods.h"
#include "Tests/Support/Keys.h"

#include <QRandomGenerator>
#include <QScopedValueRollback>
#include <QSpinBox>
#include <QTest>

// A drug for green forms with ten tablets in a pack. The
// older lot has 6 tablets at 4.00, the newer one 20 at 5.00.
class DrugSales : public TOwnGoodsTest {
protected:
    DrugSales() { ConnectDrugSales(); }

    static int NewDrug(int UnitsInPack, int Colour = GreenForm)
    {
        const int ID = NewArticle(UnitsInPack);
        Change("UPDATE ARTICLE SET DRUG_TYPE_ID = :COLOUR WHERE ID = :ID", {{"COLOUR", Colour}, {"ID", ID}});
        return ID;
    }

    // A complete form with so many units of each drug.
    static std::unique_ptr<TDrugSale> Form(const QList<std::pair<int, int>>& Drugs)
    {
        auto Sale = std::make_unique<TDrugSale>();
        Sale->Customer.Load(2);
        Sale->Doctor.Load(7);
        Sale->SetFormNo(QString::number(90000 + GetMaxValue("ID", "SALE")));
        for (int At = 0; At < Drugs.size(); ++At) {
            Sale->Item(At).SetArticle(Drugs[At].first);
            EXPECT_TRUE(Drugs[At].second == 0 || Sale->Item(At).ChangeQuantity(Drugs[At].second));
        }
        return Sale;
    }

    std::unique_ptr<TDrugSale> SoldAt(const QDateTime& Moment, int Units = 1)
    {
        auto Sale = Form({{Drug, Units}});
        Sale->SetSaleDate(Moment);
        SaveSaleDocument(*Sale);
        return Sale;
    }

    static Currency GiveBack(int SaleID, int Units)
    {
        TSaleCorrection Note;
        Note.PrepareForSale(SaleID);
        for (TSaleCorrectionItem& Item : Note.Items) {
            Item.SetDeltaQuantity(-Units);
            Units += Item.DeltaQuantity();
        }
        Note.Save();
        const Currency Returned = Note.Receipt({}).Total;
        EXPECT_EQ(
            GetQueryValue("SELECT -TOTAL FROM SP_SALE_COR_TOTAL(:ID)", {{"ID", Note.ID}}).value<Currency>(),
            Returned);
        return Returned;
    }

    const QScopedValueRollback<bool> Mode{N18Mode, false};
    const int Drug = NewDrug(10), Older = NewLot(Drug, 6, 4), Newer = NewLot(Drug, 20, 5);
};

TEST_F(DrugSales, MoreComesFromTheOldestLotsAndLessGoesBackToTheNewest)
{
    const auto Sale = Form({{Drug, 0}});
    TDrugSaleItem& Line = Sale->Item(0);
    const struct {
        int Quantity;
        QList<int> Parts;
        const char* Price;
    } Steps[] = {{10, {6, 4}, "4.40"}, {7, {6, 1}, "4.14"}, {3, {3}, "4"}, {26, {6, 20}, "4.77"}};
    for (const auto& Step : Steps) {
        ASSERT_TRUE(Line.ChangeQuantity(Step.Quantity));
        EXPECT_EQ(Quantities(Line), Step.Parts);
        EXPECT_EQ(Line.UnitSalePrice(), Leva(Step.Price));
    }
    Line.ChangeQuantity(20);
    Answers.CloseWith(mrOk);
    EXPECT_FALSE(Line.ChangeQuantity(27)) << "what the line holds already is not there twice";
    EXPECT_TRUE(Answers.Seen().last().contains("Няма налични количества"));
    EXPECT_EQ(Quantities(Line), QList({6, 14}));
}

TEST_F(DrugSales, ModelListReceiptInvoiceAndStornoAgreeToTheCent)
{
    const struct {
        int Method;
        double OfLine, OfSale;
        const char* Total;
    } Cases[] = {{1, 0, 0, "6.90"}, {1, 10, 0, "6.21"}, {1, 12.5, 5, "5.73"}, {0, 10, 10, "5.70"}};
    for (const auto& Case : Cases) {
        SCOPED_TRACE(Case.Total);
        const auto Sale = Form({{Drug, 15}}); // costs 4.60 a pack
        Sale->SetDiscountMethodNumber(Case.Method);
        Sale->SetDiscount(Case.OfSale);
        Sale->Item(0).SetDiscount(Case.OfLine);
        SaveSaleDocument(*Sale);

        const TDrugSale Stored(Sale->ID());
        const Currency Total = Leva(Case.Total);
        EXPECT_EQ(Sale->GetTotalPrice(), Total);
        EXPECT_EQ(Stored.Receipt().Total, Total);
        EXPECT_TRUE(Stored.Item(0).Parts().first()->ExpiryDate.isValid());
        EXPECT_EQ(InvoiceTotals(Stored).VAT(), ToCents(Total / 6));
        EXPECT_EQ(There(QString("SELECT TOTAL FROM SP_SALE_TOTAL(%1)").arg(Sale->ID())).value<Currency>(),
                  Total);
        const Currency First = GiveBack(Sale->ID(), 7);
        EXPECT_EQ(First + GiveBack(Sale->ID(), 8), Total);
    }
}

// Odd packs, prices and discounts would show any difference in the order or precision of rounding.
TEST_F(DrugSales, TheProceduresGiveEveryReceiptAndStornoToTheCent)
{
    QRandomGenerator Dice(20);
    const auto OneOf = [&](const auto& Values) { return Values[Dice.bounded(int(Values.size()))]; };
    const QList<double> Discounts{0, 0, 5, 12.5, 33.33, 50, 7.1234, 100, -20, -100};
    for (int Case = 0; Case < 30; ++Case) {
        SCOPED_TRACE(Case);
        QList<std::pair<int, int>> Drugs;
        for (int Line = Dice.bounded(3); Line < TDrugSale::ItemsCount; ++Line) {
            Drugs.append({NewDrug(OneOf(QList{1, 3, 7, 20, 28, 40, 200})), 0});
            for (int Lot = Dice.bounded(3); Lot < 3; ++Lot) {
                const int Units = Dice.bounded(1, 40);
                NewLot(Drugs.last().first, Units, Cent * Dice.bounded(1, 5000));
                Drugs.last().second += Units;
            }
        }
        const auto Sale = Form(Drugs);
        Sale->SetDiscountMethodNumber(Case % 2);
        Sale->SetDiscount(OneOf(Discounts.first(7)));
        for (int Line = 0; Line < Drugs.size(); ++Line)
            Sale->Item(Line).SetDiscount(OneOf(Discounts));
        SaveSaleDocument(*Sale);

        const Currency Paid = Sale->Receipt().Total;
        EXPECT_EQ(There(QString("SELECT TOTAL FROM SP_SALE_TOTAL(%1)").arg(Sale->ID())).value<Currency>(),
                  Paid);
        const int Units = SumOf(Drugs, &std::pair<int, int>::second), Early = Dice.bounded(Units);
        const Currency First = Early > 0 ? GiveBack(Sale->ID(), Early) : 0;
        EXPECT_EQ(First + GiveBack(Sale->ID(), Units - Early), Paid);
    }
}

// A retail sale rounds each lot, and would make 3 x 0.1683 here.
TEST_F(DrugSales, ALineIsRoundedOnceForAllItsLots)
{
    const int Cheap = NewDrug(30);
    for (int Lot = 0; Lot < 3; ++Lot)
        NewLot(Cheap, 5, Leva("1.01"));
    const auto Sale = Form({{Cheap, 15}});
    SaveSaleDocument(*Sale);
    EXPECT_EQ(Sale->GetTotalPrice(), Leva("0.51"));
    EXPECT_EQ(GiveBack(Sale->ID(), 15), Leva("0.51"));
}

// When each of the three lots is returned alone, it is worth 0.34.
TEST_F(DrugSales, APartOfASaleNeverReturnsMoreThanWasPaid)
{
    const int Halved = NewDrug(2);
    for (int Lot = 0; Lot < 3; ++Lot)
        NewLot(Halved, 1, Leva("0.67"));
    const auto Sale = Form({{Halved, 3}, {Drug, 1}});
    Sale->Item(1).SetDiscount(100);
    SaveSaleDocument(*Sale);
    EXPECT_EQ(Sale->GetTotalPrice(), Leva("1.01"));
    EXPECT_EQ(GiveBack(Sale->ID(), 3), Leva("1.01"));
}

TEST_F(DrugSales, ASumBecomesADiscountOrIsRefused)
{
    const auto Sale = Form({{Drug, 15}});
    TDrugSaleItem& Line = Sale->Item(0);
    for (const int Method : {1, 0}) {
        Sale->SetDiscountMethodNumber(Method);
        Line.SetPrice(6);
        EXPECT_EQ(Line.GetTotalPrice(), Currency(6));
    }
    EXPECT_REFUSAL(Line.SetPrice(0), "Тази сума не може да се получи с отстъпка");
    EXPECT_REFUSAL(Line.SetPrice(qint64(3800000000011)), "Тази сума не може да се получи с отстъпка");
    Sale->SetDiscountMethod(dmMathematical);
    Sale->SetDiscount(130);
    EXPECT_REFUSAL(Line.SetPrice(5), "Тази сума не може да се получи с отстъпка");
}

TEST_F(DrugSales, ACardLowersThePriceAndWantsWholePacks)
{
    General.SetHasPfizerContractNew(true);
    LeaveInLots(0, "ID = :ID", {{"ID", Older}});
    const auto Sale = Form({{Drug, 10}});
    TDrugSaleItem& Line = Sale->Item(0);
    Sale->SetPfizerCustomerCard("555");
    Line.SetCard({.Programme = cpPfizer, .StandardDiscount = 10, .USPDiscountSum = 1, .MaxPackQuantity = 1});
    Line.SetDiscount(3);
    EXPECT_REFUSAL(Line.ChangeQuantity(15), "Отпуснатото количество трябва да бъде");
    EXPECT_REFUSAL(Line.ChangeQuantity(20), "Отпуснатото количество надвишава");
    SaveSaleDocument(*Sale);
    const TDrugSale Stored(Sale->ID());
    EXPECT_EQ(Stored.GetTotalPrice(), Leva("3.60"));
    EXPECT_EQ(Stored.TotalCardDiscountSum(cpPfizer), Currency(1));
}

TEST_F(DrugSales, ChangesOfAStoredSaleLeaveTheLotsExact)
{
    const int Second = NewDrug(5), SecondLot = NewLot(Second, 5, 9);
    const int Third = NewDrug(1), ThirdLot = NewLot(Third, 2, 30);
    const auto New = Form({{Drug, 10}, {Second, 5}, {Third, 1}});
    SaveSaleDocument(*New);

    TDrugSale Sale(New->ID());
    EXPECT_EQ(Quantities(Sale.Item(0)), QList({6, 4}));
    const auto LeftAfterSaving = [&] {
        SaveSaleDocument(Sale);
        return QList{Left(Older), Left(Newer), Left(SecondLot), Left(ThirdLot)};
    };
    Sale.Item(0).ChangeQuantity(26);
    EXPECT_EQ(LeftAfterSaving(), QList({0, 0, 0, 1}));
    Sale.Item(0).ChangeQuantity(4);
    Sale.DeleteItem(1);
    EXPECT_EQ(Sale.Item(1).Article.ID(), Third);
    EXPECT_FALSE(Sale.Item(2).HasArticle());
    EXPECT_EQ(LeftAfterSaving(), QList({2, 20, 5, 1}));
}

TEST_F(DrugSales, ALotSoldOutMeanwhileGivesAWholeSaleOrNone)
{
    const auto Covered = Form({{Drug, 10}}), Uncovered = Form({{Drug, 12}});
    LeaveInLots(0, "ID = :ID", {{"ID", Older}});
    Answers.CloseWith(mrOk);
    Answers.CloseWith(mrOk);
    EXPECT_THROW(SaveSaleDocument(*Covered), EAbort) << "it costs more now";
    SaveSaleDocument(*Covered);
    EXPECT_EQ(TDrugSale(Covered->ID()).GetTotalPrice(), Currency(5));

    const int Before = RowsOf("DRUG_SALE");
    Answers.CloseWith(mrOk);
    Answers.CloseWith(mrOk);
    EXPECT_THROW(SaveSaleDocument(*Uncovered), EAbort);
    EXPECT_TRUE(Uncovered->IsNew());
    EXPECT_EQ(RowsOf("DRUG_SALE"), Before);
    EXPECT_EQ(Left(Newer), 10);
}

TEST_F(DrugSales, TheRulesForSpecialFormsNameTheField)
{
    const int Yellow = NewDrug(1, YellowForm), Plain = Stocked("1"), Other = NewDrug(1);
    NewLot(Yellow, 1, 1);
    NewLot(Other, 1, 1);
    using TSpoil = std::function<void(TDrugSale&)>;
    const auto Second = [](int Article) -> TSpoil {
        return [=](TDrugSale& Sale) { Sale.Item(1).SetArticle(Article), Sale.Item(1).ChangeQuantity(1); };
    };
    const auto Written = [](int DaysAgo) -> TSpoil {
        return [=](TDrugSale& Sale) { Sale.SetPrescriptionDate(N18Date().addDays(-DaysAgo)); };
    };
    const struct {
        TSpoil Spoil;
        const char *Says, *Property;
        int Line;
        bool MayGoOn;
    } Cases[] = {
        {[](TDrugSale& Sale) { Sale.Customer.Clear(); }, "Не е въведен/избран клиент", "PatientEGN", -1,
         false},
        {[](TDrugSale& Sale) { Sale.Customer.Load(22); }, "няма въведено ЕГН", "PatientEGN", -1, false},
        {[](TDrugSale& Sale) { Sale.SetFormNo({}); }, "Не е въведен номер", "FormNo", -1, true},
        {[](TDrugSale& Sale) { Sale.SetFormNo("0004501"); }, "фалшифицирана", "FormNo", -1, true},
        {Written(-1), "по-късна от датата на продажбата", "PrescriptionDate", -1, false},
        {Written(7), "7 дневен срок", "PrescriptionDate", -1, true},
        {[](TDrugSale& Sale) { Sale.Doctor.SetPracticeNo("0301111001"); }, "по местоживеене", "EGN", -1,
         true},
        {[](TDrugSale& Sale) { Sale.SetDispenserUIN("123"); }, "без УИН", "DispenserUIN", -1, false},
        {[=](TDrugSale& Sale) { Sale.Item(1).SetArticle(Other); }, "количество за лекарство 2", "Quantity", 1,
         false},
        {Second(Plain), "Лекарство 2 не е опиат", "ARTICLE_ID", 1, false},
        {Second(Yellow), "на жълта рецепта", "ARTICLE_ID", 1, false},
        {Second(Drug), "Лекарство 2 е вече изписано", "ARTICLE_ID", 1, false},
    };
    for (const auto& Case : Cases) {
        SCOPED_TRACE(Case.Says);
        const auto Sale = Form({{Drug, 1}});
        Written(6)(*Sale);
        ASSERT_FALSE(Sale->FindFault());
        Case.Spoil(*Sale);
        Answers.CloseWith(Case.MayGoOn ? mrYes : mrOk);
        const std::optional<TFaultyField> Fault = Sale->FindFault();
        ASSERT_TRUE(Fault);
        EXPECT_TRUE(Answers.Seen().last().contains(Case.Says));
        EXPECT_EQ(std::pair(Fault->Property, Fault->Line), std::pair(QString(Case.Property), Case.Line));
        if (Case.MayGoOn) {
            Answers.CloseWith(mrNo);
            EXPECT_FALSE(Sale->FindFault());
        }
    }
}

TEST_F(DrugSales, WhatThePatientGotInThirtyDaysIsAskedAbout)
{
    const auto DaysAgo = [](int Days) { return N18Date().addDays(-Days).startOfDay(); };
    SoldAt(DaysAgo(30).addSecs(-1), 2);
    const auto Cancelled = SoldAt(DaysAgo(1), 3);
    CancelSaleDocument(*Cancelled);
    const auto Sale = Form({{Drug, 1}});
    Sale->SetFormNo(Cancelled->FormNo());
    EXPECT_FALSE(Sale->FindFault());

    const int Number = SoldAt(DaysAgo(30), 4)->SaleDocNo();
    GiveBack(SoldAt(DaysAgo(2), 9)->ID(), 2);
    Answers.CloseWith(mrYes);
    EXPECT_TRUE(Sale->FindFault());
    EXPECT_THAT(Answers.Last(), testing::AllOf(testing::HasSubstr("закупени 11 табл./амп. от лекарство 1"),
                                               testing::HasSubstr("RpNo.: " + std::to_string(Number))));
    Sale->Customer.Load(4);
    EXPECT_FALSE(Sale->FindFault());
}

TEST_F(DrugSales, ANumberIsGivenOnceUntilItsSaleIsTakenBackWhole)
{
    const auto First = Form({{Drug, 2}}), Second = Form({{Drug, 2}}); // entered at two tills
    First->AssignNextSaleDocNo();
    Second->AssignNextSaleDocNo();
    SaveSaleDocument(*First);
    SaveSaleDocument(*Second);
    const int Last = Second->SaleDocNo();
    EXPECT_EQ(Last, First->SaleDocNo() + 1);

    for (const int Next : {Last + 1, Last}) {
        GiveBack(Second->ID(), 1);
        TDrugSale New;
        New.AssignNextSaleDocNo();
        EXPECT_EQ(New.SaleDocNo(), Next);
    }
}

TEST_F(DrugSales, YearlyNumbersBeginAnewAndAreShiftedYearByYear)
{
    General.SetResetDrugSaleDocNoCounterEveryYear(true);
    const QDateTime NewYear = QDate(2021, 1, 1).startOfDay();
    QList<int> Sales;
    for (const QDateTime& Moment : {NewYear.addYears(-1), NewYear.addSecs(-1), NewYear})
        Sales += SoldAt(Moment)->ID();
    const auto Numbers = [&] {
        QList<int> All;
        for (const int ID : Sales)
            All += TDrugSale(ID).SaleDocNo();
        return All;
    };
    const auto Shift = [&](const QString& By) {
        Answers.Do([&](TForm& Window) {
            EnterText(Find<QWidget>(Window, "edIncrement"), By);
            Find<QSpinBox>(Window, "seYear")->setValue(2020);
            Answers.CloseWith(mrOk);
            Find<TAction>(Window, "acOk")->Execute();
        });
        return TSaleEditNoFrm(ERenumbered::DrugSales).ShowModal() == mrOk;
    };
    EXPECT_EQ(Numbers(), QList({1, 2, 1}));
    EXPECT_TRUE(Shift("100"));
    EXPECT_EQ(Numbers(), QList({101, 102, 1}));
    General.SetResetDrugSaleDocNoCounterEveryYear(false);
    EXPECT_TRUE(Shift("2"));
    EXPECT_FALSE(Shift("-3")) << "none has the number 0";
    EXPECT_TRUE(Shift("-1"));
    EXPECT_EQ(Numbers(), QList({102, 103, 2}));
}

TEST_F(DrugSales, TheUserMovesAQuantityBetweenLots)
{
    AppOptions->AdvancedOptions()->SetAllowDelItemSelectInDrugSale(true);
    const auto Sale = Form({{Drug, 0}});
    TDrugSaleItem& Line = Sale->Item(0);
    const auto Choose = [&](int Quantity, const QList<Qt::Key>& Keys, bool LeavesSome = false) {
        Answers.Do([&](TForm& Lots) {
            for (const Qt::Key Key : Keys)
                QTest::keyClick(Lots.focusWidget(), Key);
            if (LeavesSome)
                Answers.CloseWith(mrNo);
            Find<TAction>(Lots, "acOK")->Execute();
        });
        Line.ChangeQuantity(Quantity);
        return Quantities(Line);
    };
    EXPECT_EQ(Choose(15, {}), QList({6, 9}));
    EXPECT_EQ(Choose(15, {Qt::Key_Delete, Qt::Key_Down, Qt::Key_Plus}), QList({5, 10}));
    EXPECT_EQ(Choose(99, {}), QList({6, 20}));
    EXPECT_EQ(Choose(23, {Qt::Key_Insert}, true), QList({1, 16}))
        << "a whole pack went back to the oldest lots";
    EXPECT_EQ(Line.UnitSalePrice(), Leva("4.94"));
}

TEST_F(DrugSales, TheBlankAndTheInvoiceCarryTheSale)
{
    const auto Sale = Form({{Drug, 15}});
    Sale->SetFormNo("0077001");
    Sale->Customer.SetBulstat("999900155");
    Sale->Item(0).SetDiscount(10);
    SaveSaleDocument(*Sale);
    SaveSaleInvoice(*Sale);
    using testing::ContainsRegex, testing::HasSubstr;
    EXPECT_THAT(Printed("Бланка за печат на рец. за опиати", Sale.get()),
                testing::AllOf(HasSubstr("№ " + std::to_string(Sale->SaleDocNo()) + " /"),
                               HasSubstr("зелена рецепта № 0077001"), HasSubstr("4803149910"),
                               HasSubstr("Узунска"), ContainsRegex("15 4.60 6.21"),
                               ContainsRegex("отстъпки: 6.90"), HasSubstr("0300010011")));
    EXPECT_THAT(Printed("Директна продажба (опиати) - фактура 07", Sale.get()),
                testing::AllOf(ContainsRegex("ДДС за 20%: 1.04"), ContainsRegex("плащане: 6.21")));
}
