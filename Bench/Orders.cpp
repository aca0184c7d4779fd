// Ordering goods for a pharmacy with 50,000 articles, beside the least statements that could do the same:
//
//   Propose    an order of 8,000 lines from 30 days' sales, beside their sum and a pass over the stock
//   Chosen     200 articles become lines, beside one statement that reads them without their last price
//   Period     a column of what was sold in a month, beside the sum of that month
//   Compared   500 lines between 5 suppliers, beside one join for each price list
//   Typed      a quantity gets its price, for which nobody asks the database

#include "Bench/LargePharmacy.h"
#include "Platform/db/Statement.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/orders/dividing/SupplierChoice.h"
#include "Src/orders/lines/Proposal.h"

#include <benchmark/benchmark.h>

namespace {

TOrderParams LastMonth()
{
    OpenPharmacy(EPharmacy::Large);
    const QDate Last = GetQueryValue("SELECT MAX(SALE_DATE) FROM SALE").toDate();
    TOrderParams Params;
    Params.Demand = edSales;
    Params.Period = {Last.addDays(-30).startOfDay(), Last.startOfDay()};
    return Params;
}

int Rows(const QString& Sql, const TParams& Params)
{
    int Count = 0;
    ForEachRow(DM->MainTransaction, Sql, Params, [&](const TStatement& Row) {
        benchmark::DoNotOptimize(Row.Value(0));
        ++Count;
    });
    return Count;
}

int SumSales(const TOrderParams& Params)
{
    return Rows(R"(SELECT I.ARTICLE_ID, SUM(I.GIVEN_QUANTITY)
                   FROM SALE S
                   JOIN SALE_ITEM I ON I.SALE_ID = S.ID
                   WHERE S.SALE_DATE >= :SINCE
                   GROUP BY I.ARTICLE_ID)",
                {{"SINCE", Params.Period.From}});
}

void ProposeBare(benchmark::State& State)
{
    const TOrderParams Params = LastMonth();
    for (auto _ : State) {
        SumSales(Params);
        Rows("SELECT ID, FREE_LEFT FROM ARTICLE_STOCK", {});
    }
}

void ProposeOrder(benchmark::State& State)
{
    const TOrderParams Params = LastMonth();
    for (auto _ : State) {
        TOrderLines Lines;
        Propose(Params, Lines);
        if (Lines.Count() < 1000)
            State.SkipWithError("nothing was proposed");
    }
}

constexpr int FirstArticle = 100001;

void ChosenBare(benchmark::State& State)
{
    OpenPharmacy(EPharmacy::Large);
    for (auto _ : State)
        Rows("SELECT * FROM ORDERED_ARTICLE WHERE STORE = 1 AND ARTICLE_ID BETWEEN :FIRST AND :LAST",
             {{"FIRST", FirstArticle}, {"LAST", FirstArticle + 199}});
}

void Chosen(benchmark::State& State)
{
    OpenPharmacy(EPharmacy::Large);
    QList<int> IDs;
    for (int At = 0; At < 200; ++At)
        IDs += FirstArticle + At;
    for (auto _ : State)
        benchmark::DoNotOptimize(ReadArticles({}, IDs));
}

void PeriodBare(benchmark::State& State)
{
    const TOrderParams Params = LastMonth();
    for (auto _ : State)
        SumSales(Params);
}

void Period(benchmark::State& State)
{
    const TOrderParams Params = LastMonth();
    for (auto _ : State)
        Rows("SELECT * FROM SP_DEMAND(1, :FROM_TIME, :TO_TIME)",
             {{"FROM_TIME", Params.Period.From}, {"TO_TIME", Params.Period.To}});
}

// Price lists of 50,000 goods each; the distributor's is the first.
const QList<int>& SuppliersWithLists()
{
    static const QList<int> Suppliers = [] {
        OpenPharmacy(EPharmacy::Large);
        QList<int> IDs{GetDistributorSupplierID()};
        ForEachRow(DM->MainTransaction, "SELECT FIRST 4 ID FROM SUPPLIER WHERE ID > :ID ORDER BY ID",
                   {{"ID", IDs.first()}}, [&](const TStatement& Row) { IDs += Row.Value(0).toInt(); });
        ChangeDatabase({}, [&] {
            ExecSQL("DELETE FROM SUPPLIER_CODE");
            ExecSQL("DELETE FROM ARTICLE_SUPPLIER");
            ExecSQL("DELETE FROM ARTICLE_ORVEL");
            ExecSQL(
                "INSERT INTO ARTICLE_ORVEL (ID, NAME, PRICE) SELECT ID, LEFT(CYR_NAME, 100), 5 + MOD(ID, 7) FROM ARTICLE");
            for (const int ID : IDs) {
                const TParams Supplier{{"SUPPLIER", ID}};
                ExecSQL(R"(INSERT INTO SUPPLIER_CODE (ID, ARTICLE_ID, SUPPLIER_ID, SUPPLIER_CODE)
                           SELECT NEXT VALUE FOR SUPPLIER_CODE_ID, ID, CAST(:SUPPLIER AS INTEGER), ID FROM ARTICLE)",
                        Supplier);
                ExecSQL(
                    R"(INSERT INTO ARTICLE_SUPPLIER (ID, SUPPLIER_ID, SUPPLIER_CODE, NAME, PRICE_WITH_DISCOUNT)
                           SELECT NEXT VALUE FOR ARTICLE_SUPPLIER_ID, CAST(:SUPPLIER AS INTEGER), ID, CYR_NAME, 5 + MOD(ID, 5)
                           FROM ARTICLE)",
                    Supplier);
            }
        });
        ChangeDatabase({}, [] { ExecSQL("EXECUTE PROCEDURE SP_RENEW_STATISTICS"); });
        return IDs;
    }();
    return Suppliers;
}

constexpr int Compared = 500;

void ComparedBare(benchmark::State& State)
{
    const QList<int>& Suppliers = SuppliersWithLists();
    for (auto _ : State)
        for (const int ID : Suppliers)
            Rows(R"(SELECT L.ARTICLE_ID, L.SUPPLIER_CODE, C.NAME, C.PRICE_WITH_DISCOUNT
                    FROM SUPPLIER_CODE L
                    JOIN ARTICLE_SUPPLIER C ON C.SUPPLIER_ID = L.SUPPLIER_ID AND C.SUPPLIER_CODE = L.SUPPLIER_CODE
                    WHERE L.SUPPLIER_ID = :SUPPLIER AND L.ARTICLE_ID BETWEEN :FIRST AND :LAST)",
                 {{"SUPPLIER", ID}, {"FIRST", FirstArticle}, {"LAST", FirstArticle + Compared - 1}});
}

void CompareLines(benchmark::State& State)
{
    TOrderSuppliers Suppliers;
    for (const int ID : SuppliersWithLists())
        Suppliers.push_back(NewOrderSupplier(ID));
    std::vector<TOrderLine> Lines(Compared);
    std::vector<TOrderLine*> All;
    for (int At = 0; At < Compared; ++At) {
        Lines[At].Article.ID = FirstArticle + At;
        All.push_back(&Lines[At]);
    }
    for (auto _ : State)
        CompareSuppliers(All, Suppliers, {});
    if (!Lines[0].Offer.Price)
        State.SkipWithError("nobody has a price");
}

void Typed(benchmark::State& State)
{
    TOffer Offer;
    Offer.Price = Currency(10);
    Offer.Steps = {{5, 4}, {20, 9}};
    int Ordered = 0;
    for (auto _ : State)
        benchmark::DoNotOptimize(Offer.PriceFor(++Ordered % 30));
}

BENCHMARK(ProposeBare)->Unit(benchmark::kMillisecond);
BENCHMARK(ProposeOrder)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();
BENCHMARK(ChosenBare)->Unit(benchmark::kMillisecond);
BENCHMARK(Chosen)->Unit(benchmark::kMillisecond);
BENCHMARK(PeriodBare)->Unit(benchmark::kMillisecond);
BENCHMARK(Period)->Unit(benchmark::kMillisecond);
BENCHMARK(ComparedBare)->Unit(benchmark::kMillisecond);
BENCHMARK(CompareLines)->Unit(benchmark::kMillisecond);
BENCHMARK(Typed);

} // namespace
