#include "Platform/values/Format.h"
#include "Src/core/documents/InvCor.h"
#include "Src/core/N18Mode.h"
#include "Src/counter/document/InvoiceTotals.h"
#include "Src/counter/saving/SaleInvoice.h"
#include "Src/report-catalogue/sales/SoldLines.h"
#include "Src/sale/corrections/SaleCorrection.h"
#include "Src/sale/list/MultipleSalesByCustomerForm.h"
#include "Tests/Src/report-catalogue/Printed.h"
#include "Tests/Src/sale/model/OwnGoods.h"
#include "Tests/Support/SettingsFolder.h"

#include <QListWidget>
#include <QRandomGenerator>
#include <QScopedValueRollback>

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

namespace {

// A day long before the sample's first sale. All goods were bought at 1 a pack.
class SalesReports : public TOwnGoodsTest {
protected:
    std::unique_ptr<TSale> SaleOfTheDay(QTime Time = {12, 0})
    {
        auto Sale = NewSale();
        Sale->UseSaveTimeAsSaleDate = false;
        Sale->SetSaleDate({Day, Time});
        Sale->SetPaymentDate(Day);
        return Sale;
    }

    static Currency Credit(const TSale& Sale, QDate On, const std::function<void(TSaleCorrection&)>& Fill)
    {
        TSaleCorrection Note;
        Note.PrepareForSale(Sale.ID());
        Fill(Note);
        Note.Save();
        Change("UPDATE SALE_COR SET DOCUMENT_DATE = :MOMENT WHERE ID = :ID",
               {{"MOMENT", QDateTime(On, {18, 0})}, {"ID", Note.ID}});
        return Note.GetTotalWithDiscount();
    }

    std::string Report(const QString& Name, QVariantMap Values = {})
    {
        if (Name.startsWith("Дневен"))
            Values["Day"] = Day;
        else if (!Values.contains("ToDate"))
            Values.insert({{"dpStartDate", Day}, {"dpEndDate", Values.value("dpEndDate", Day)}});
        Choose(Answers, Values);
        return Printed(Name);
    }

    // The text of the report's line of totals.
    std::string Totals(const QString& Name, const QVariantMap& Values = {})
    {
        const std::string Text = Report(Name, Values);
        return Text.substr(std::min(Text.rfind("Общо"), Text.size())) + ' ';
    }

    static std::string Money(Currency Amount) { return Format(" %.2f ", {Amount.ToDouble()}).toStdString(); }

    const QScopedValueRollback<bool> Mode{N18Mode, false};
    const QDate Day{2001, 3, 5};
    TSettingsFolder Remembered; // without the choices that other tests have made
};

} // namespace

TEST_F(SalesReports, AllGiveTheSumOfTheDaysReceiptsToTheCent)
{
    const int Split = NewArticle(3, 9);
    for (int Lot = 0; Lot < 40; ++Lot)
        NewLot(Split, 2, Leva("2.00") + Currency(Lot) / 100);
    const int Articles[] = {Split, Stocked("9.99", 30), Stocked("0.35"), Stocked("17.47", 7)};

    QRandomGenerator Dice(7);
    Currency Paid, Receipts;
    for (int No = 0; No < 14; ++No) {
        const auto Sale = SaleOfTheDay(No == 0 ? QTime(0, 0) : QTime(23, 59, 59).addSecs(1 - No));
        Sale->SetDiscountMethodNumber(No % 2);
        for (const int Article : Articles)
            Sell(*Sale, Article, Article == Articles[2] ? "3" : QString("0/%1").arg(1 + Dice.bounded(2)),
                 No % 3 ? Dice.bounded(15) : 0);
        Sale->SetDiscount(No % 4 < 2 ? 0 : 7.5);
        Sale->Save();
        Paid += Sale->GetTotalPrice();
        Receipts += Sale->GetTotalPrice();
        if (No % 5 == 1) {
            Receipts += Credit(*Sale, Day, [](auto& Note) { Note.Items[0].SetDeltaQuantity(-1); });
            Receipts +=
                Credit(*Sale, Day, [](auto& Note) { Note.Items[Note.Items.Count() - 1].SetDeltaPrice(-3); });
        }
    }
    const auto NextDay = SaleOfTheDay();
    NextDay->SetSaleDate(Day.addDays(1).startOfDay());
    Sell(*NextDay, Articles[1]);
    NextDay->Save();

    for (const char* Name :
         {"Дневен опис на продажбите - Подробно", "Дневен опис на продажбите - Обобщено",
          "Дневен опис на продажбите - обобщено + ветерани, военноинв. и военнопостр.",
          "Реализация за период от време - По дни", "Реализация за период от време - По дни с редакции",
          "Реализация за период от време - По позиции", "Справка за рентабилност по стоки"})
        EXPECT_THAT(Totals(Name), HasSubstr(Money(Receipts))) << Name;
    EXPECT_THAT(Report("Рекапитулация"), HasSubstr(Money(Receipts)));
    Choose(Answers, {{"dpStartDate", Day}, {"dpEndDate", Day}});
    const auto Sheet =
        TReportController(nullptr).CreateReportDataModule("Оборотна ведомост", "Оборотна ведомост");
    TDataSet& Rows = *Sheet->Report.MainDataSet();
    double Takings = 0;
    for (Rows.Open(); !Rows.IsEof(); Rows.Next())
        Takings += Rows["SUMA_OT_PRODAVBITE"].AsFloat() - Rows["SUMA_KOR_PR_DEBIT"].AsFloat();
    EXPECT_NEAR(Takings, Receipts.ToDouble(), 1e-6);
    EXPECT_EQ(GetQueryValue(R"(SELECT SUM((SELECT TOTAL FROM SP_PURCHASE_VALUE(S.ID)))
                               FROM SALE S
                               WHERE CAST(SALE_DATE AS DATE) = :ON_DAY)",
                            {{"ON_DAY", Day}})
                  .value<Currency>(),
              Paid)
        << "what counts towards a promotion";
}

TEST_F(SalesReports, ACreditForWhatWasSoldBelongsToItsDay)
{
    const int Article = NewArticle(), Lot = NewLot(Article, 10, 2);
    const auto Sale = SaleOfTheDay();
    Sell(*Sale, Article, "10");
    Sale->Save();
    ChangeDatabase({lkStock, lkIssueDocuments}, [&] {
        const int ID = InsertInvCor({1, Day.addDays(1).startOfDay(), -1}).ID;
        EXPECT_TRUE(TakeWithInvCor(ID, Lot, 0));
        ExecSQL("UPDATE INV_COR_ITEM SET DELTA_PRICE = -0.2 WHERE INV_COR_ID = :ID", {{"ID", ID}});
    });
    Credit(*Sale, Day.addDays(2), [](auto& Note) { Note.StornoAll(); });
    const auto Profit = [&](int First, int Last) {
        return GetQueryValue("SELECT PROFIT FROM " + SoldLines({}),
                             {{"SINCE", Day.addDays(First)}, {"UNTIL", Day.addDays(Last + 1)}})
            .toDouble();
    };
    EXPECT_NEAR(Profit(1, 1), 2, 1e-6);
    EXPECT_NEAR(Profit(0, 2), 0, 1e-6) << "nothing was sold in the end";
}

TEST_F(SalesReports, TheListOfInvoicesHasTheTaxThatIsPrintedOnThem)
{
    QRandomGenerator Dice(11);
    std::vector<std::string> Printed;
    const auto Print = [&](const TInvoiceTotals& Totals) {
        Printed.push_back(Format(" %.2f %.2f %.2f ", {Totals.TaxBase.ToDouble(), Totals.VAT().ToDouble(),
                                                      Totals.Total.ToDouble()})
                              .toStdString());
    };
    for (int No = 1; No <= 32; ++No) {
        const auto Sale = SaleOfTheDay();
        Sale->SetDiscountMethodNumber(No / 8 % 2);
        for (const int VAT : {20, No & 1 ? 9 : 20, 20})
            Sell(*Sale, Stocked(qPrintable(QString::number(Dice.bounded(1, 9999) / 100.0)), 7, VAT),
                 No & 2 ? "0/3" : "1", No & 2 ? 5 : 0);
        Sale->SetDiscount(No & 4 ? 7.5 : 0);
        Sale->Save();
        SaveSaleInvoice(*Sale);
        Print(InvoiceTotals(*Sale));
        Credit(*Sale, Day, [&](auto& Note) {
            for (int At = No & 2 ? 0 : 1; At < Note.Items.Count(); ++At)
                Note.Items[At].SetDeltaQuantity(-Note.Items[At].QuantityBefore);
            Print(Note.Totals());
        });
        for (const char* Invoiced : {"UPDATE SALE SET INVOICE_DATE = SALE_DATE WHERE ID = :ID",
                                     "UPDATE SALE_COR SET INVOICE_DATE = DOCUMENT_DATE WHERE SALE_ID = :ID"})
            Change(Invoiced, {{"ID", Sale->ID()}});
    }
    const std::string List =
        Report("Опис на фактури към продажби", {{"cbSort", 3}}); // all have the same due date
    for (const std::string& Totals : Printed)
        EXPECT_THAT(List, HasSubstr(Totals));
    EXPECT_LT(List.rfind("Фактура"), List.find("Известие")) << "a note stands behind its invoice";

    Change(R"(UPDATE SALE_ITEM I
              SET SOLD_AT = (SELECT DATEADD(-40 DAY TO SALE_DATE) FROM SALE WHERE ID = I.SALE_ID)
              WHERE MOD(ID, 3) = 0 AND SALE_ID IN (SELECT ID FROM SALE WHERE CAST(SALE_DATE AS DATE) = :ON_DAY))",
           {{"ON_DAY", Day}});
    EXPECT_EQ(Report("Опис на фактури към продажби", {{"cbSort", 3}}), List) << "of merged sales it is one";
}

TEST_F(SalesReports, TheRoundingOfAReceiptStaysWithWhatWasSoldOnItsDay)
{
    const int Merged = Stocked("0.35");
    const auto Sale = SaleOfTheDay();
    for (const int Article : {Merged, Stocked("0.35"), Stocked("0.35"), Stocked("0.35")})
        Sell(*Sale, Article);
    Sale->SetDiscount(7.5);
    Sale->Save();
    Change("UPDATE SALE_ITEM SET SOLD_AT = :MOMENT WHERE ARTICLE_ID = :ARTICLE",
           {{"MOMENT", Day.addDays(-40).startOfDay()}, {"ARTICLE", Merged}});

    const auto Sold = [&](QDate Since) {
        return GetQueryValue(R"(SELECT SUM(TOTAL), COUNT(IIF(ARTICLE_ID = :MERGED, 1, NULL))
                                FROM SP_SPR_STAT_NA_PRODAVBITE(:SINCE, :UNTIL))",
                             {{"SINCE", Since}, {"UNTIL", Day.addDays(1)}, {"MERGED", Merged}})
            .toList();
    };
    EXPECT_EQ(Sold(Day)[1], 0);
    EXPECT_EQ(Sold(Day.addDays(-40))[0].value<Currency>(), Sale->GetTotalPrice());
}

TEST_F(SalesReports, WhatTheStatePaysForAVeteranStandsInTheDaysListThatNamesIt)
{
    const auto Sale = SaleOfTheDay();
    Sell(*Sale, Stocked("10"));
    Sale->SetDiscountMethod(dmMathematical);
    Sale->SetDiscount(75);
    Sale->Save();
    Change("UPDATE OR INSERT INTO VETERAN_SALE (ID, IS_VETERAN_SALE) VALUES (:ID, 'T')",
           {{"ID", Sale->ID()}});

    for (const char* AsOnTheReceipts :
         {"Дневен опис на продажбите - Подробно", "Дневен опис на продажбите - Обобщено"})
        EXPECT_THAT(Totals(AsOnTheReceipts), HasSubstr(": 10,00 2,50 0,00 2,50 "));
    EXPECT_THAT(Totals("Дневен опис на продажбите - обобщено + ветерани, военноинв. и военнопостр."),
                HasSubstr(": 10,00 2,50 0,00 7,50 10,00 "));

    const auto InSteps = SaleOfTheDay();
    Sell(*InSteps, Stocked("1.13", 7));
    InSteps->SetDiscountMethod(dmMathematical);
    InSteps->SetDiscount(75);
    InSteps->Save();
    Change("UPDATE OR INSERT INTO VETERAN_SALE (ID, IS_VETERAN_SALE) VALUES (:ID, 'T')",
           {{"ID", InSteps->ID()}});
    for (int Tablet = 0; Tablet < 7; ++Tablet)
        Credit(*InSteps, Day, [](auto& Note) { Note.Items[0].SetDeltaQuantity(-1); });
    EXPECT_EQ(GetQueryValue("SELECT SUM(VETERAN) FROM SP_SPR_STAT_NA_PRODAVBITE(:DAY, :NEXT, FALSE, :ID)",
                            {{"DAY", Day}, {"NEXT", Day.addDays(1)}, {"ID", InSteps->ID()}})
                  .value<Currency>(),
              0);

    const auto Halved = SaleOfTheDay();
    Sell(*Halved, Stocked("10"), "2");
    Halved->SetDiscountMethod(dmMathematical);
    Halved->SetDiscount(75);
    Halved->Save();
    Change("UPDATE OR INSERT INTO VETERAN_SALE (ID, IS_VETERAN_SALE) VALUES (:ID, 'T')",
           {{"ID", Halved->ID()}});
    Credit(*Halved, Day, [](auto& Note) { Note.Items[0].SetDeltaQuantity(-1); });
    TMultipleSalesByCustomerForm Calculator(1, Day, Day.startOfDay(), Day.endOfDay());
    TDataSet& Sales = *Find<TGrid>(Calculator, "dgrData")->DataSet();
    ASSERT_TRUE(Sales.Locate("ID", Halved->ID()));
    EXPECT_EQ(Sales["REIMBURSATION_TOTAL"].AsCurrency(), Currency(7.5));
}

TEST_F(SalesReports, ProfitIsWhatStaysSoldLessItsCost)
{
    const int Article = Stocked("12");
    const auto Sale = SaleOfTheDay({9, 0});
    Sell(*Sale, Article, "5");
    Sale->Save();
    Credit(*Sale, Day, [](auto& Note) { Note.Items[0].SetDeltaQuantity(-2); });

    // The columns are packs, cost with VAT and without, sales with VAT and without, and profit.
    const QString Profitability = "Справка за рентабилност по стоки";
    EXPECT_THAT(Totals(Profitability), HasSubstr(" 3 3,00 3,00 36,00 30,00 27,00 "));
    EXPECT_THAT(Totals(Profitability, {{"tpEndHour", QDateTime(Day, {9, 0})}}),
                HasSubstr(" 5 5,00 5,00 60,00 "));
    EXPECT_THAT(Report(Profitability, {{"cbSaleType", 2}}), HasSubstr("Няма данни"));
    EXPECT_THAT(Totals("Реализация за период от време - По дни с редакции"),
                HasSubstr(" 3 60,00 -24,00 36,00 "));

    const QString Notes = "Статистика на корекциите";
    EXPECT_THAT(Totals(Notes), HasSubstr(" -2 -24,00 "));
    Change("UPDATE LICENCE SET IS_GRANTED = 'F' WHERE OBJECT_ID = 2415");
    LogIn("Стефан Колев");
    EXPECT_THAT(Report(Notes), HasSubstr("Няма данни"));
}

TEST_F(SalesReports, APrescriptionThatCameBackIsNotTheDoctors)
{
    const int Article = Stocked("12");
    for (const int Returned : {0, 1, 2}) {
        const auto Sale = SaleOfTheDay();
        Sell(*Sale, Article, "2");
        Sale->Save();
        Change("UPDATE OR INSERT INTO PRESCRIPTION_SALE (ID, DOCTOR_ID) VALUES (:ID, 1)",
               {{"ID", Sale->ID()}});
        if (Returned)
            Credit(*Sale, Day, [=](auto& Note) { Note.Items[0].SetDeltaQuantity(-Returned); });
    }
    EXPECT_THAT(Totals("Справка за оборота по лекари", {{"SaleType", 1}}), HasSubstr(": 2 3 36,00 "));
    EXPECT_THAT(Totals("Справка за оборота на лекар", {{"SaleType", 1}, {"edDoctor", 1}}),
                HasSubstr(": 3 36,00 "));
}

TEST_F(SalesReports, AnArticleBringsItsProducerAndGoesWithItsGroup)
{
    Answers.Do([](TForm& Form) {
        auto* Producer = Find<TDVObjectComboBox>(Form, "cbProducer");
        auto* Edit = Find<TDVEdit>(Form, "edArticle");
        for (const int ID : {1, 2}) {
            Edit->OnValueChanged(
                {}, GetQueryValue("SELECT MIN(ID) FROM ARTICLE WHERE PRODUCER_ID = :ID", {{"ID", ID}}));
            EXPECT_EQ(std::pair(Producer->KeyValue(), Producer->isEnabled()), std::pair(ID, false));
        }
        const QVariant Other = GetQueryValue(
            "SELECT MIN(NAME) FROM ARTICLE_GROUP WHERE ID <> (SELECT GROUP_ID FROM ARTICLE WHERE ID = :ID)",
            {{"ID", Edit->text()}});
        Find<QListWidget>(Form, "lbGroups")
            ->findItems(Other.toString(), Qt::MatchExactly)
            .first()
            ->setCheckState(Qt::Checked);
        EXPECT_EQ(std::tuple(Edit->text(), Producer->currentIndex(), Producer->isEnabled()),
                  std::tuple("", 0, true));
        Form.CloseWith(mrCancel);
    });
    EXPECT_THROW(Printed("Справка за рентабилност по стоки"), EAbort);
}

TEST_F(SalesReports, ASalePaidInPartStandsInTheDebtsWithItsRest)
{
    const auto Sale = SaleOfTheDay();
    Sale->Customer.Load(22);
    Sale->SetPaymentDate(Day.addDays(10));
    Sell(*Sale, Stocked("10"), "10");
    Sale->Save();
    for (const auto& [Days, Amount] : {std::pair(5, 30), {20, 25}})
        Change("INSERT INTO SALE_PAYMENT VALUES (NEXT VALUE FOR SALE_PAYMENT_ID, :SALE, :PAID_ON, :AMOUNT)",
               {{"SALE", Sale->ID()}, {"PAID_ON", Day.addDays(Days)}, {"AMOUNT", Amount}});
    Credit(*Sale, Day.addDays(20), [](auto& Note) { Note.Items[0].SetDeltaQuantity(-1); });

    const QString Unpaid = "Задължения на клиенти - неплатени",
                  Overdue = "Задължения на клиенти - просрочени (към дата)";
    EXPECT_THAT(Totals(Unpaid), HasSubstr(" 100,00 -10,00 55,00 35,00 "));
    EXPECT_THAT(Report(Overdue, {{"ToDate", Day.addDays(10)}}), HasSubstr("Няма данни"));
    EXPECT_THAT(Totals(Overdue, {{"ToDate", Day.addDays(11)}}), HasSubstr(" 100,00 0,00 30,00 70,00 "));
    EXPECT_THAT(Totals(Overdue, {{"ToDate", Day.addDays(20)}}), HasSubstr(" 35,00 "));
    EXPECT_THAT(Totals("Плащания от клиенти", {{"dpEndDate", Day.addDays(19)}}), HasSubstr(" 30,00 "));
    EXPECT_THAT(Report(Unpaid, {{"DocTypeID", 2}}), HasSubstr("Няма данни"));
    EXPECT_THAT(Report(Unpaid, {{"DocTypeID", 1}, {"cbSaleType", 2}}),
                AllOf(HasSubstr("Само за здравна каса"), Not(HasSubstr("Директни продажби"))));
    EXPECT_THAT(Report(Unpaid, {{"cbSaleType", 0}, {"edCustomer", 23}}), HasSubstr("Няма данни"));
}

TEST_F(SalesReports, ExpensesFollowTheirTreeAndLowerTheResult)
{
    for (const auto& [Type, Amount] : {std::pair(2, 100), {3, 10}, {4, 5}})
        Change(
            "INSERT INTO EXPENSE (ID, EXPENSE_TYPE_ID, EXPENSE_DATE, AMOUNT, VAT) VALUES (100 + CAST(:KIND AS INTEGER), :KIND, :ON_DAY, :AMOUNT, 20)",
            {{"KIND", Type}, {"ON_DAY", Day}, {"AMOUNT", Amount}});
    const QString Statistics = "Статистика на разходите";
    EXPECT_THAT(Report(Statistics),
                HasSubstr("Консумативи 5,00 6,00 Помещение 110,00 132,00 Наем 100,00 120,00 "
                          "Ток и вода 10,00 12,00 Общо разходи: 115,00 138,00"));
    EXPECT_THAT(Report(Statistics, {{"ExpenceType", 1}}),
                HasSubstr("- Наем 100,00 120,00 Ток и вода 10,00 12,00 Общо разходи: 110,00 132,00"));
    EXPECT_THAT(Report(Statistics, {{"ExpenceType", 4}}),
                HasSubstr("Консумативи 5,00 6,00 Общо разходи: 5,00"));

    const int Article = NewArticle(), Lot = NewLot(Article, 50, 24, 2);
    const auto Sale = SaleOfTheDay();
    Sell(*Sale, Article, "10");
    Sale->Save();
    for (const int Type : {3, 17, 10}) // written off, missing, given out
        ChangeDatabase({lkStock, lkIssueDocuments}, [&] {
            EXPECT_TRUE(TakeWithInvCor(InsertInvCor({Type, Day.startOfDay(), -1}).ID, Lot, 2));
        });
    EXPECT_THAT(Report("Рекапитулация"), HasSubstr("Резултат без ДДС: 57,00")); // 200 - 20 - 115 - 8
    EXPECT_THAT(Report("Рекапитулация", {{"IncludeDischargesData", true}}),
                HasSubstr("Резултат без ДДС: 53,00"));
    Change(
        R"(INSERT INTO STORE_TRANSFER (ID, SRC_DOC_ID)
           SELECT NEXT VALUE FOR STORE_TRANSFER_ID, MAX(ID) FROM INV_COR)");
    EXPECT_THAT(Report("Рекапитулация"), HasSubstr("Резултат без ДДС: 57,00")) << "it is in another store";
    Change("DELETE FROM STORE_TRANSFER");
    ChangeDatabase({lkStock, lkIssueDocuments}, [&] { // the protocol's goods come back, to be sold
        EXPECT_TRUE(TakeWithInvCor(InsertInvCor({9, Day.startOfDay(), -1}).ID, Lot, -2));
    });
    EXPECT_THAT(Report("Рекапитулация"), HasSubstr("Резултат без ДДС: 57,00"));
    ChangeDatabase({lkStock, lkIssueDocuments}, [&] { // a quick inventory that ends in the next month
        EXPECT_TRUE(TakeWithInvCor(InsertInvCor({12, Day.addMonths(1).startOfDay(), -1}).ID, Lot, 5,
                                   Day.startOfDay()));
    });
    EXPECT_THAT(Report("Рекапитулация"), HasSubstr("Резултат без ДДС: 47,00"));
    Change("EXECUTE PROCEDURE SP_FINISH_IMEDIATE_INVENTORY(DATE '2001-04-05')");
    EXPECT_THAT(Report("Рекапитулация"), HasSubstr("Резултат без ДДС: 47,00")) << "the month is closed";

    Change("UPDATE EXPENSE SET AMOUNT = 0.47");
    EXPECT_THAT(Report(Statistics, {{"ExpenceType", 1}}), HasSubstr("Общо разходи: 0,94 1,12"))
        << "each is paid in whole stotinki";
}
