// The claim to the fund for a half-month of about two thousand prescriptions. Reading it may take twice as
// long as computing the bare worth of its lines. The report with all its checks may take three times as long
// as the claim, and the window that sends it twice its queries.

#include "Bench/LargePharmacy.h"
#include "Platform/db/Statement.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/nzok-reporting/file/ReportChecks.h"
#include "Src/nzok-reporting/file/ReportFile.h"
#include "Src/nzok-reporting/FundReporting.h"

#include <benchmark/benchmark.h>

namespace {

// The last whole half-month of the large pharmacy.
struct THalfMonth {
    THalfMonth()
    {
        OpenPharmacy(EPharmacy::Large);
        GetHalfMonthPeriod(GetQueryValue("SELECT MAX(SALE_DATE) FROM SALE WHERE SALE_TYPE_ID = 2").toDate(),
                           First, Last);
        GetHalfMonthPeriod(First.addDays(-20), First, Last);
    }

    QDate First, Last;
};

void BareWorth(benchmark::State& State)
{
    const THalfMonth Period;
    for (auto _ : State)
        ForEachRow(DM->MainTransaction, R"(
            SELECT S.ID, V.SALE_ITEM_ID, V.CLIENT, V.FUND
            FROM SALE S
            LEFT JOIN SP_SPR_STAT_NA_PRODAVBITE(S.SALE_DATE, DATEADD(1 MILLISECOND TO S.SALE_DATE), FALSE, S.ID, FALSE) V ON TRUE
            WHERE S.SALE_DATE >= :SINCE AND S.SALE_DATE < :UNTIL AND S.SALE_TYPE_ID + 0 = 2)",
                   {{"SINCE", Period.First}, {"UNTIL", Period.Last.addDays(1)}},
                   [](const TStatement& Row) { benchmark::DoNotOptimize(Row.Value(2)); });
}
BENCHMARK(BareWorth)->Name("FundClaim/bare_worth")->Unit(benchmark::kMillisecond);

void Claim(benchmark::State& State)
{
    const THalfMonth Period;
    for (auto _ : State)
        State.counters["prescriptions"] =
            double(TFundClaim(DM->MainTransaction, Period.First, Period.Last).Prescriptions().size());
}
BENCHMARK(Claim)->Name("FundClaim/claim")->Unit(benchmark::kMillisecond);

// Reads the claim for the pharmacy's first half-month, before which it has sold nothing.
void FirstClaim(benchmark::State& State)
{
    OpenPharmacy(EPharmacy::Large);
    QDate First, Last;
    GetHalfMonthPeriod(GetQueryValue("SELECT MIN(SALE_DATE) FROM SALE WHERE SALE_TYPE_ID + 0 = 2").toDate(),
                       First, Last);
    for (auto _ : State)
        State.counters["prescriptions"] =
            double(TFundClaim(DM->MainTransaction, First, Last).Prescriptions().size());
}
BENCHMARK(FirstClaim)->Name("FundClaim/claim_of_first")->Unit(benchmark::kMillisecond);

void ReportWithChecks(benchmark::State& State)
{
    const THalfMonth Period;
    for (auto _ : State) {
        const TFundClaim Claim(DM->MainTransaction, Period.First, Period.Last);
        State.counters["remarks"] =
            double(CheckFundClaim(DM->MainTransaction, Claim, Period.First, Period.Last).Remarks.size());
        benchmark::DoNotOptimize(WriteFundReport(Claim, {.First = Period.First, .Last = Period.Last}));
    }
}
BENCHMARK(ReportWithChecks)->Name("FundClaim/report_with_checks")->Unit(benchmark::kMillisecond);

void WindowQueries(benchmark::State& State)
{
    const THalfMonth Period;
    for (auto _ : State)
        for (const char* Sql :
             {"SELECT * FROM NHIF_REPORT_XML_DATA WHERE FROM_DATE >= :SINCE AND TO_DATE < :UNTIL",
              "SELECT * FROM NHIF_REPORT_MN_DATA WHERE DATE_FROM >= :SINCE AND DATE_TO < :UNTIL"})
            OpenQuery(Sql, {{"SINCE", Period.First}, {"UNTIL", Period.Last.addDays(1)}})->RowCount();
}
BENCHMARK(WindowQueries)->Name("FundClaim/window_queries")->Unit(benchmark::kMillisecond);

void Window(benchmark::State& State)
{
    const THalfMonth Period;
    for (auto _ : State) {
        const std::unique_ptr<TForm> Documents(NewNZOKReportDocumentsForm());
        Documents->show();
        QCoreApplication::processEvents();
    }
}
BENCHMARK(Window)->Name("FundClaim/window")->Unit(benchmark::kMillisecond);

} // namespace
