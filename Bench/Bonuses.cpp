// Computing what producers owe for a year's sales of 500 articles. It may take three times as long as a bare
// join of these sales with their bonuses.

#include "Bench/LargePharmacy.h"
#include "Platform/db/Statement.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"

#include <benchmark/benchmark.h>

namespace {

void ReadYear(benchmark::State& State, const char* Sql)
{
    OpenPharmacy(EPharmacy::Large);
    const QDate Last = GetQueryValue("SELECT MAX(SALE_DATE) FROM SALE").toDate();
    ChangeDatabase({}, [&] {
        ExecSQL("DELETE FROM ARTICLE_PRODUCER_PROMO");
        ExecSQL(R"(INSERT INTO ARTICLE_PRODUCER_PROMO (ID, ARTICLE_ID, START_DATE, END_DATE, AMOUNT)
                   SELECT FIRST 500 ID, ID, CAST(:SINCE AS DATE), CAST(:UNTIL AS DATE), 0.5
                   FROM ARTICLE
                   WHERE ID > 100000 AND MOD(ID, 100) = 0)",
                {{"SINCE", Last.addYears(-1)}, {"UNTIL", Last}});
    });
    int Rows = 0;
    for (auto _ : State) {
        Rows = 0;
        ForEachRow(DM->MainTransaction, Sql, {{"SINCE", Last.addYears(-1)}, {"UNTIL", Last}},
                   [&](const TStatement&) { ++Rows; });
    }
    State.counters["rows"] = Rows;
}

} // namespace

BENCHMARK_CAPTURE(ReadYear, Bare, R"(
    SELECT S.USER_ID, P.ID, I.GIVEN_QUANTITY
    FROM SALE S
    JOIN SALE_ITEM I ON I.SALE_ID = S.ID
    JOIN ARTICLE_PRODUCER_PROMO P ON P.ARTICLE_ID = I.ARTICLE_ID
    WHERE S.SALE_DATE >= :SINCE AND S.SALE_DATE < :UNTIL)")
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(ReadYear, Bonuses, "SELECT * FROM SP_SPR_ARTICLE_PRODUCER_PROMO(:SINCE, :UNTIL)")
    ->Unit(benchmark::kMillisecond);
