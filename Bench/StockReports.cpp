// The reports as the menu runs them, up to their last row, each beside a bare pass over what it is about:
//
//   Stock/...   a month ago and since, beside the lots in stock and the movements of that month
//   Period/...  every other report over a month or a day, beside the movements of that time
//   FirstPage   of what the fund owes for half a month, beside reading the claim; half as much again is
//   allowed
//   Register    of controlled drugs in the large pharmacy, beside the same in the sample; the same is allowed
//
// A bare pass hands the program the ID and the quantity of each line, which is the least that a list of them
// can cost. The ratio of their processor times may be three. to_sum is the one to a pass that only adds up,
// in the server.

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

// The last whole days of a pharmacy, whose sales end when it was made.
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

// Somebody or something of a prescription, for a dialog that doesn't go on without.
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

// Raises EAbort for a report that asks for no such period. Prepared gets the processor's seconds since the
// dialog was confirmed.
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

// But for the turnover sheets, which begin with the stock.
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
    double EachLine = 0, Sum = 0, Report = 0; // seconds of the processor
    double Ratio() const { return Report / EachLine; }
    double ToSum() const { return Report / Sum; }
};

// The least of some runs, in which they take turns: what else the machine does shall not count.
TTimes Measure(TDVReportData& Data, const TBarePass& Bare, const TParams& Period)
{
    constexpr int Runs = 6; // the first prepares the statements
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
                if (qobject_cast<TMemTable*>(Data->Report.MainDataSet())) // filled before it is read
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
    const QScopedValueRollback Chosen(IsNZOKSpecificationRunning, true); // without the dialog
    SharedReportParameters().SetParameterValue("StartDate", Days.First);
    SharedReportParameters().SetParameterValue("EndDate", Days.Last);
    for (auto _ : State) {
        double Claim = 1e9, Page = 1e9;
        for (int Run = 0; Run < 4; ++Run) {
            Claim = std::min(Claim, ProcessorSeconds([&] {
                                 TDatabase Own; // as reports have one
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
