#include "Tests/Day/Day.h"

#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/ProgramClock.h"
#include "Src/nzok-reporting/claim/FundClaim.h"
#include "Src/partners/agency/IALReportForm.h"
#include "Tests/Src/report-catalogue/Printed.h"

namespace {

QMap<QString, double> StockByAgencyCode()
{
    const auto Rows = OpenQuery(R"(
        SELECT C.SESPA_PLS_DRUG_ID, CAST(SUM(L.QUANTITY_LEFT) AS DOUBLE PRECISION) / M.FACTOR PACKS
        FROM SESPA_CODE C
        JOIN DELIVERY_ITEM L ON L.ARTICLEID = C.ARTICLE_ID
        JOIN MEASURE M ON M.ARTICLE_ID = C.ARTICLE_ID AND M.IS_ATOMIC = 'T'
        GROUP BY C.SESPA_PLS_DRUG_ID, M.FACTOR)");
    QMap<QString, double> Packs;
    for (; !Rows->IsEof(); Rows->Next())
        Packs[(*Rows)["SESPA_PLS_DRUG_ID"].AsString()] = (*Rows)["PACKS"].AsFloat();
    return Packs;
}

Currency ClaimOfThisHalfMonth()
{
    QDate First, Last;
    GetHalfMonthPeriod(N18Date(), First, Last);
    return TFundClaim(DM->MainTransaction, First, Last).Sums().Fund;
}

auto Has(Currency Sum)
{
    return testing::HasSubstr(Format(" %.2f ", {Sum.ToDouble()}).toStdString());
}

} // namespace

TTakings Day::TakingsOfTheDay() const
{
    TTakings Sum;
    for (const TTakings& Each : Noted)
        Sum = {Sum.Cash + Each.Cash, Sum.Card + Each.Card, Sum.Fund + Each.Fund, Sum.State + Each.State};
    return Sum;
}

void Day::CheckTheDevice()
{
    const TTakings Takings = TakingsOfTheDay();
    QMap<QString, Currency> Paid;
    for (const TTill::TReceipt& Receipt : Desk.Receipts())
        for (const auto& [Code, Amount] : Receipt.Paid.asKeyValueRange())
            Paid[Code] += Receipt.Mode == TTill::Storno ? -Amount : Amount;
    const auto AsText = [](const QMap<QString, Currency>& Sums) {
        QString Text;
        for (const auto& [Code, Sum] : Sums.asKeyValueRange())
            Text += Code + ' ' + Money(Sum) + "; ";
        return Text.toStdString();
    };
    EXPECT_EQ(AsText(Paid), AsText({{"P", Takings.Cash}, {"D", Takings.Card}, {"I", Takings.Fund}}));

    Answers.Do([this](TForm& Operations) {
        Answers.Click("OK"); // confirms the report that sets the register to zero
        Answers.Click("OK"); // the report is printed
        RunAction(Operations, "acZReport");
        Operations.close();
    });
    Menu("acN18FDOperations");
    EXPECT_THAT(
        Desk.Paper.last().simplified().toStdString(),
        testing::EndsWith("С НУЛИРАНЕ " + Money(Takings.Cash + Takings.Card + Takings.Fund).toStdString()));
}

void Day::CheckTheCashBook()
{
    TForm& Book = Open("acShowCashBook");
    QCoreApplication::processEvents();
    TDataSet& Rows = GridRows(Book);
    Currency Sales;
    for (Rows.First(); !Rows.IsEof(); Rows.Next()) {
        Sales += Rows["INCOME_TOTAL"].AsCurrency();
        if (Rows["EXPENSE_NAME"].AsString().contains("Сторно"))
            Sales -= Rows["AMOUNT_PAID"].AsCurrency();
    }
    EXPECT_EQ(Sales, TakingsOfTheDay().Cash);
    EXPECT_TRUE(Main->CloseChildren()); // closed here, so that its picture is taken
}

void Day::CheckTheReports()
{
    const TTakings Takings = TakingsOfTheDay();
    const auto Totals = [this](const QString& Report, const QVariantMap& Choices) {
        ::Choose(Answers, Choices);
        const std::string Text = Printed(Report);
        return Text.substr(std::min(Text.rfind("Общо"), Text.size())) + ' ';
    };
    const Currency OfCustomers = Takings.Cash + Takings.Card;
    const auto AreTheDays = testing::AllOf(Has(OfCustomers), Has(OfCustomers + Takings.Fund + Takings.State));
    const QDate Today = QDate::currentDate();
    EXPECT_THAT(Totals("Дневен опис на продажбите - обобщено + ветерани, военноинв. и военнопостр.",
                       {{"Day", Today}}),
                AreTheDays);
    EXPECT_THAT(
        Totals("Реализация за период от време - По дни", {{"dpStartDate", Today}, {"dpEndDate", Today}}),
        AreTheDays);

    ::Choose(Answers, {{"Day", Today}});
    const QString List = QString::fromStdString(Printed("Дневен опис на продажбите - Обобщено"));
    EXPECT_EQ(List.count("с карта"), 1) << "the storno of that sale was paid out in cash";
}

void Day::NoteWhatThereIs()
{
    StockInTheMorning = StockByAgencyCode();
    ClaimInTheMorning = ClaimOfThisHalfMonth();
}

// The agency is told of all goods that came and went during the day.
void Day::TellTheAgency()
{
    Execute(Pharmacy.Transaction(), "UPDATE SESPA_SUPPLIER SET POST_CODE = '4006' WHERE ID = 3");
    Pharmacy.Transaction().Commit();
    TIALReportForm Report({N18Date(), N18Date()});
    Report.show();
    Answers.Do([](TForm& Batches) { // asks for the batch of a lot that came without one
        for (int Row = 0; Row < GridRows(Batches).RowCount(); ++Row)
            EnterCell(GridRows(Batches), Row, "PARCEL_NO", "7D0112");
        Batches.CloseWith(mrCancel);
    });
    RunAction(Report, "acSend");
    QMap<QString, double> Moved = StockByAgencyCode();
    for (const auto& [Code, Packs] : StockInTheMorning.asKeyValueRange())
        Moved[Code] -= Packs;
    Moved.removeIf([](const auto& Each) { return std::abs(Each.value()) < 1e-6; });
    const QMap<QString, double> Told = Gateway->Agency.Stock();
    EXPECT_EQ(Told.keys(), Moved.keys());
    for (const auto& [Code, Packs] : Moved.asKeyValueRange())
        EXPECT_NEAR(Told.value(Code), Packs, 1e-4) << qPrintable(Code);
}

// The fund answers the report with a notice, and the pharmacy answers that with an invoice.
void Day::ReportToTheFund()
{
    TForm& Papers = Open("acEReportNZOK2019");
    const auto Do = [&](const QString& Step, const QString& Button = {}) {
        if (!Button.isEmpty())
            Answers.Click(Button);
        RunAction(Papers, Step);
    };
    Do("acLocalXMLGenerationLog", "OK");
    Do("acGenerateXML", "OK");
    Do("acSendXML", "Yes"); // confirms that the half-month isn't over yet
    Do("acCheckXML", "acConfirm");
    Do("acRefreshMNData");
    for (int Notice = 0; Notice < GridRows(Papers).RowCount(); ++Notice) {
        Do("acGenerateEInvoice", "acConfirm");
        Do("acSendEInvoice");
        Do("acCheckEInvoice", "acConfirm");
    }
    EXPECT_TRUE(Main->CloseChildren()); // closed here, so that its picture is taken

    const auto Sum = [this](const QString& What) { return There("SELECT " + What).value<Currency>(); };
    const Currency Claimed = Sum("XML_TOTAL_REIMB FROM NHIF_REPORT_XML_DATA");
    EXPECT_EQ(Claimed - ClaimInTheMorning, TakingsOfTheDay().Fund);
    EXPECT_EQ(Sum("SUM(MN_TOTAL) FROM NHIF_REPORT_MN_DATA WHERE MONTHNOTIF_PIS_FILE_ID IS NOT NULL"),
              Claimed);
    ::Choose(Answers, {{"dpStartDate", N18Date()}, {"dpEndDate", N18Date()}});
    EXPECT_THAT(Printed("Отчет по НЗОК (от 01.04.2016 г.)"), Has(TakingsOfTheDay().Fund));
}
