// Finishing a full inventory may take three times as long as the bare statements that write its differences.
// A stock card may take only as long as the article's own movements need, however much else was sold.

#include "Src/stock/inventory/Inventory.h"
#include "Bench/LargePharmacy.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/InvCor.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/users/Session.h"
#include "Src/stock/availability/StockCard.h"

#include <benchmark/benchmark.h>

namespace {

// Each of these lots has one unit more than expected.
const QString CountedLots = "SELECT FIRST 5000 MAX(ID) ID FROM DELIVERY_ITEM GROUP BY ARTICLEID";

void FinishBare(benchmark::State& State)
{
    OpenPharmacy(EPharmacy::Large);
    const QStringList Lots = FillStringsFromQuery(CountedLots, "ID");
    for (auto _ : State)
        ChangeDatabase({lkStock, lkIssueDocuments}, [&] {
            const int Protocol = InsertInvCor({2, N18Now(), GetCurrentUserID()}).ID;
            for (const QString& Lot : Lots) {
                const TParams Line{{"LOT", Lot.toInt()}};
                ExecSQL("UPDATE DELIVERY_ITEM SET QUANTITY_LEFT = QUANTITY_LEFT + 1 WHERE ID = :LOT", Line);
                ExecSQL(R"(INSERT INTO INV_COR_ITEM (ID, INV_COR_ID, DELIVERY_ITEM_ID, QUANTITY)
                           VALUES (NEXT VALUE FOR INV_COR_ITEM_ID, :PROTOCOL, :LOT, 1))",
                        Line + TParams{{"PROTOCOL", Protocol}});
            }
        });
}

void Finish(benchmark::State& State)
{
    OpenPharmacy(EPharmacy::Large);
    QList<int> Articles;
    for (const QString& ID : FillStringsFromQuery("SELECT L.ARTICLEID FROM (" + CountedLots +
                                                      ") C LEFT JOIN DELIVERY_ITEM L ON L.ID = C.ID",
                                                  "ARTICLEID"))
        Articles += ID.toInt();
    for (auto _ : State) {
        State.PauseTiming();
        StartInventory(Articles, csAll);
        ChangeDatabase({lkInventories}, [&] {
            for (int ID : Articles) {
                TInventorisationItem Count(ID);
                ++Count.Lots[0].Found;
                Count.SaveQuietly();
            }
        });
        State.ResumeTiming();
        FinishInventory();
    }
}

// Makes the stock card of an article that has the same movements in both pharmacies.
void StockCard(benchmark::State& State, EPharmacy Which)
{
    OpenPharmacy(Which);
    const int ID = GetQueryValue("SELECT FIRST 1 ARTICLE_ID FROM SALE_ITEM ORDER BY ID").toInt();
    TStockCard Card;
    for (auto _ : State)
        Card.Load(ID, N18Date().addYears(-3), N18Date(), 0);
    State.counters["lines"] = Card.Lines.Count();
}

} // namespace

BENCHMARK_CAPTURE(StockCard, Sample, EPharmacy::Sample)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(StockCard, Large, EPharmacy::Large)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(FinishBare)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(2);
BENCHMARK(Finish)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(2);
