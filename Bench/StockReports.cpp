// Reports as the menu runs them, up to their last row, each compared with a bare pass over its data:
//
//   Stock/...   the stock a month ago and the movements since; the lots in stock and the month's movements
//   Period/...  every other report about a month or a day; the movements of that time
//   FirstPage   the first page of the claim to the fund for half a month; reading the claim
//   Register    the register of controlled drugs in the large pharmacy; the same in the sample
//
// A bare pass gives the program the ID and the quantity of each line, which is the least work for listing
// them. The first two may need three times its processor time, the others one and a half times. to_sum
// compares a report with a pass in which the server only adds up.

#include "Bench/LargePharmacy.h"
#include "Library/Controls/DVEdit.h"
#include "Platform/data/MemTable.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/nzok-reporting/claim/FundClaim.h"
#include "Src/report-catalogue/fund/Specification.h"
#include "Src/report-catalogue/ReportCatalogue.h"
#include "Src/reports/catalogue/ReportController.h"
#include "Src/reports/ReportClasses.h"
#include "Src/reports/ReportParameters.h"
#include "Src/reports/Reports.h"
#include "Tests/Support/Answers.h"
#include "Tests/Support/SettingsFolder.h"

#include <QDateTimeEdit>
#include <QLabel>
#include <QRegularExpression>
#include <QScopedValueRollback>

#include <benchmark/benchmark.h>

#include <ctime>

namespace {

struct TBarePass {
    const char *EachLine, *Sum;
};
constexpr TBarePass LotsAndMovements{
    R"(SELECT ID, QUANTITY_LEFT FROM DELIVERY_ITEM WHERE QUANTITY_LEFT <> 0
       UNION ALL
       SELECT LOT_ID, QUANTITY FROM STOCK_MOVE WHERE MOVED_AT >= :SINCE)",
    R"(SELECT (SELECT SUM(QUANTITY_LEFT) FROM DELIVERY_ITEM)
            - (SELECT SUM(QUANTITY) FROM STOCK_MOVE WHERE MOVED_AT >= :SINCE)
       FROM RDB$DATABASE)"};
constexpr TBarePass Movements{
    "SELECT LOT_ID, QUANTITY FROM STOCK_MOVE WHERE MOVED_AT >= :SINCE AND MOVED_AT < :UNTIL",
    "SELECT SUM(QUANTITY) FROM STOCK_MOVE WHERE MOVED_AT >= :SINCE AND MOVED_AT < :UNTIL"};

// The last whole days of a pharmacy; its sales end on the day when it was made.
struct TLastDays {
    explicit TLastDays(int Days, EPharmacy Pharmacy = EPharmacy::Large)
    {
        OpenPharmacy(Pharmacy);
        InstallReports();
        RegisterReportCatalogue();
        Last = GetQueryValue("SELECT MAX(SALE_DATE) FROM SALE").toDate().addDays(-1);
        First = Last.addDays(1 - Days);
    }

    QDate First, Last;
};

// Enters the person or article that a dialog requires, from a prescription of the sample.
void NameWhatIsRequired(TForm& Form)
{
    const QVariantList Sold = GetQueryValue(R"(
        SELECT FIRST 1 I.ARTICLE_ID, S.CUSTOMER_ID, P.DOCTOR_ID
        FROM PRESCRIPTION P
        LEFT JOIN SALE S ON S.ID = P.ID
        LEFT JOIN SALE_ITEM I ON I.SALE_ID = S.ID)")
                                  .toList();
    const QStringList Edits{"edArticle", "edCustomer", "edDoctor"};
    for (const QLabel* Label : Form.findChildren<QLabel*>())
        for (int At = 0; At < Edits.size() && Label->styleSheet().contains("red"); ++At)
            if (auto* Edit = Label->buddy()->findChild<TDVEdit*>(Edits[At]))
                Edit->OnValueChanged({}, Sold.value(At).toString());
}

// Runs the dialog of a report. Raises EAbort when the report doesn't ask for such a period. Prepared gets the
// processor time, in seconds, since the dialog was confirmed.
std::unique_ptr<TDVReportData> AskFor(const QString& Name, const TLastDays& Days, double* Prepared = nullptr)
{
    const TSettingsFolder Remembered;
    std::clock_t Confirmed = 0;
    TAnswers Answers;
    Answers.Do([&](TForm& Form) {
        if (Name == "Стокова наличност") {
            Find<QDateTimeEdit>(Form, "ToDate")->setDate(Days.First.addDays(-1));
            Answers.Click("Yes");
        } else if (auto* End = Form.findChild<QDateTimeEdit*>("dpEndDate")) {
            Find<QDateTimeEdit>(Form, "dpStartDate")->setDate(Days.First);
            End->setDate(Days.Last);
        } else if (auto* Day = Form.findChild<QDateTimeEdit*>("Day"); Day && Days.First == Days.Last) {
            Day->setDate(Days.Last);
        } else {
            return Find<TAction>(Form, "acCancel")->Execute();
        }
        NameWhatIsRequired(Form);
        Find<TAction>(Form, "acConfirm")->Execute();
        Confirmed = std::clock();
    });
    const QString DataClass =
        GetQueryValue("SELECT DATACLASS FROM REPORT WHERE REPORT_NAME = :NAME", {{"NAME", Name}}).toString();
    auto Data = TReportController(nullptr).CreateReportDataModule(DataClass, Name);
    if (Prepared)
        *Prepared = double(std::clock() - Confirmed) / CLOCKS_PER_SEC;
    return Data;
}

// All reports of the menu except for the turnover sheets, which Stock measures.
QStringList AskingReports()
{
    const TReportController Controller(nullptr);
    QStringList Names;
    for (int At = 0; At < Controller.ReportCount(); ++At)
        if (const TReport Report = Controller.GetReport(At);
            !Report.IsStatic && IsReportDataClassRegistered(Report.DataClass) &&
            LookupReportDataClass(Report.DataClass).TempDataClass &&
            !Report.ReportName.contains(
                QRegularExpression("^(Оборотна ведомост|Стокова наличност|Справка здравно|Отчет по НЗОК$)")))
            Names += Report.ReportName;
    return Names;
}

double ProcessorSeconds(const std::function<void()>& Work)
{
    const std::clock_t Start = std::clock();
    Work();
    return double(std::clock() - Start) / CLOCKS_PER_SEC;
}

void ReadRows(TDVReportData& Data)
{
    for (const auto& [Pipeline, Rows] : Data.Report.Pipelines()) {
        Rows->Close();
        Rows->Open();
        Rows->RowCount();
    }
}

struct TTimes {
    double EachLine = 0, Sum = 0, Report = 0; // seconds of processor time
    double Ratio() const { return Report / EachLine; }
    double ToSum() const { return Report / Sum; }
};

// The shortest times of some runs, in which report and bare pass take turns, so that other work of the
// computer matters less.
TTimes Measure(TDVReportData& Data, const TBarePass& Bare, const TParams& Period)
{
    constexpr int Runs = 6; // the first run prepares the statements
    const auto Pass = [&](const char* Sql) {
        return ProcessorSeconds(
            [&] { ForEachRow(DM->MainTransaction, Sql, Period, [](const TStatement&) {}); });
    };
    TTimes Least{1e9, 1e9, 1e9};
    for (int Run = 0; Run < Runs; ++Run)
        Least = {std::min(Least.EachLine, Pass(Bare.EachLine)), std::min(Least.Sum, Pass(Bare.Sum)),
                 std::min(Least.Report, ProcessorSeconds([&] { ReadRows(Data); }))};
    return Least;
}

void Stock(benchmark::State& State, const char* Name)
{
    const TLastDays Days(30);
    const auto Data = AskFor(Name, Days);
    for (auto _ : State) {
        const TTimes Times = Measure(*Data, LotsAndMovements, {{"SINCE", Days.First}});
        State.SetIterationTime(Times.Report);
        State.counters = {{"rows", Data->Report.MainDataSet()->RowCount()},
                          {"bare_ms", Times.EachLine * 1000},
                          {"ratio", Times.Ratio()},
                          {"to_sum", Times.ToSum()}};
    }
}

// Prints a line for each report; the time is that of the slowest.
void Period(benchmark::State& State, int Length)
{
    const TLastDays Days(Length);
    TTimes Worst{1, 1, 0};
    for (auto _ : State) {
        for (const QString& Name : AskingReports())
            try {
                double Prepared = 0;
                const auto Data = AskFor(Name, Days, &Prepared);
                TTimes Times =
                    Measure(*Data, Movements, {{"SINCE", Days.First}, {"UNTIL", Days.Last.addDays(1)}});
                if (qobject_cast<TMemTable*>(Data->Report.MainDataSet())) // filled while it was prepared
                    Times.Report += Prepared;
                printf("%5.1f x (%4.1f x a sum) %6.1f ms %6d rows  %s\n", Times.Ratio(), Times.ToSum(),
                       Times.Report * 1000, Data->Report.MainDataSet()->RowCount(), qUtf8Printable(Name));
                Worst = std::ranges::max(Worst, Times, {}, &TTimes::Ratio);
            } catch (const EAbort&) {
            }
        State.SetIterationTime(Worst.Report);
    }
    State.counters["ratio"] = Worst.Ratio();
}

void FirstPage(benchmark::State& State)
{
    TLastDays Days(15); // the last whole half-month of the large pharmacy
    GetHalfMonthPeriod(Days.Last, Days.First, Days.Last);
    GetHalfMonthPeriod(Days.First.addDays(-20), Days.First, Days.Last);
    const QString Name = "Отчет по НЗОК (от 01.06.2009 г.)";
    const QString Layout = QString::fromUtf8(
        GetQueryValue("SELECT TEMPLATE FROM REPORT WHERE REPORT_NAME = :NAME", {{"NAME", Name}})
            .toByteArray());
    const QScopedValueRollback Chosen(IsNZOKSpecificationRunning, true); // without the menu's dialog
    SharedReportParameters().SetParameterValue("StartDate", Days.First);
    SharedReportParameters().SetParameterValue("EndDate", Days.Last);
    for (auto _ : State) {
        double Claim = 1e9, Page = 1e9;
        for (int Run = 0; Run < 4; ++Run) {
            Claim = std::min(Claim, ProcessorSeconds([&] {
                                 TDatabase Own; // reports read over a connection of their own
                                 Own.ConnectLike(DM->MainDatabase);
                                 TTransaction Moment(Own, TTransaction::EWait::Snapshot);
                                 benchmark::DoNotOptimize(TFundClaim(Moment, Days.First, Days.Last));
                             }));
            Page = std::min(Page, ProcessorSeconds([&] {
                                const auto Data =
                                    TReportController(nullptr).CreateReportDataModule(Name, Name);
                                Data->OpenQueries();
                                benchmark::DoNotOptimize(Data->Report.MakePages(Layout)->Page(0));
                            }));
        }
        State.SetIterationTime(Page);
        State.counters = {{"claim_ms", Claim * 1000}, {"ratio", Page / Claim}};
    }
}

// Both pharmacies sell the same controlled drugs.
void Register(benchmark::State& State, EPharmacy Pharmacy)
{
    const auto Data = AskFor("Специален регистър", TLastDays(30, Pharmacy));
    for (auto _ : State)
        ReadRows(*Data);
    State.counters["rows"] = Data->Report.MainDataSet()->RowCount();
}

void Once(benchmark::internal::Benchmark* Each)
{
    Each->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);
}

} // namespace

BENCHMARK_CAPTURE(Stock, AtADate, "Стокова наличност")->Apply(Once);
BENCHMARK_CAPTURE(Stock, Turnover, "Оборотна ведомост")->Apply(Once);
BENCHMARK_CAPTURE(Stock, InternalTurnover, "Оборотна ведомост - Вътрешен оборот")->Apply(Once);
BENCHMARK(FirstPage)->Apply(Once);
BENCHMARK_CAPTURE(Register, Sample, EPharmacy::Sample)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Register, Large, EPharmacy::Large)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Period, Month, 30)->Apply(Once);
BENCHMARK_CAPTURE(Period, Day, 1)->Apply(Once);
