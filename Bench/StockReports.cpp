// The stock a month ago and the turnover since, each beside one bare pass over the lots and the movements of
// that month. They may take three times as long; so may the month's sales and purchases beside its movements.

#include "Bench/LargePharmacy.h"
#include "Src/core/database/DatabaseRoutines.h"

#include <benchmark/benchmark.h>

namespace {

void LastMonth(benchmark::State& State, const char* Sql)
{
    OpenPharmacy(EPharmacy::Large);
    const QDate Since = QDate::currentDate().addMonths(-1);
    for (auto _ : State)
        if (GetQueryValue(Sql, {{"SINCE", Since}}).isNull())
            return State.SkipWithError("nothing was found");
}

} // namespace

BENCHMARK_CAPTURE(LastMonth, Bare, R"(
    SELECT (SELECT SUM(QUANTITY_LEFT) FROM DELIVERY_ITEM)
         - (SELECT SUM(QUANTITY) FROM STOCK_MOVE WHERE MOVED_AT >= :SINCE)
    FROM RDB$DATABASE)")
    ->UseRealTime();
BENCHMARK_CAPTURE(LastMonth, StockAtADate,
                  "SELECT SUM(PACKS) FROM SP_SPR_NALICHNOSTI_W_TAVORATA(:SINCE, 'F')")
    ->UseRealTime();
BENCHMARK_CAPTURE(LastMonth, Turnover,
                  "SELECT SUM(COST) FROM SP_SPR_OBOROTNA_WEDOMOST1(:SINCE, CURRENT_DATE, 'F', NULL)")
    ->UseRealTime();
BENCHMARK_CAPTURE(LastMonth, BareMovements, "SELECT SUM(QUANTITY) FROM STOCK_MOVE WHERE MOVED_AT >= :SINCE")
    ->UseRealTime();
BENCHMARK_CAPTURE(LastMonth, Sales,
                  "SELECT SUM(TOTAL) FROM SP_SPR_STAT_NA_PRODAVBITE(:SINCE, CURRENT_DATE + 1)")
    ->UseRealTime();
BENCHMARK_CAPTURE(LastMonth, Purchases,
                  "SELECT SUM(TOTAL_BUY_PRICE) FROM SP_SPR_DNEVNIK_NA_POKUPKITE(:SINCE, CURRENT_DATE)")
    ->UseRealTime();
