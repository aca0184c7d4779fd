// Ordering goods for a pharmacy with 50,000 articles,
// compared with the least statements that could do the same:
//
//   Propose    an order of 8,000 lines from 30 days' sales; one statement that reads the values shown
//   Page       the first page of the articles that can be selected for an order; reading its rows
//   Chosen     200 articles become lines; the statement of Propose for these
//   Period     a column with the sales of a month; the sums of these sales and of what came back
//   Compared   500 lines are divided between 5 suppliers; a join for each price list
//   Typed      a quantity gets its price; no statement at all
//   Listed     1,000 orders to the chain's central store; parsing the reply, and one query

#include "Bench/LargePharmacy.h"
#include "Platform/db/Statement.h"
#include "Src/chain/orders/ChainOrders.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/orders/dividing/SupplierChoice.h"
#include "Src/orders/lines/Proposal.h"
#include "Src/orders/window/ChooseArticles.h"
#include "Src/WS/chain/service/PharmacyOrders.h"
#include "Tests/Peers/chain/ChainFixture.h"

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
        for (int At = 0; At < int(Row.Columns().size()); ++At)
            benchmark::DoNotOptimize(Row.Value(At));
        ++Count;
    });
    return Count;
}

const char SoldSince[] = R"(
    SELECT I.ARTICLE_ID, SUM(I.GIVEN_QUANTITY) UNITS
    FROM SALE S
    JOIN SALE_ITEM I ON I.SALE_ID = S.ID
    WHERE S.SALE_DATE >= :SINCE AND S.SALE_TYPE_ID + 0 = 1
    GROUP BY I.ARTICLE_ID)";

// Reads what a line for free sale shows, for each article that Wanted (ARTICLE_ID, UNITS) names.
int ReadByHand(const QString& Wanted, const TParams& Params)
{
    return Rows(QString(R"(
        SELECT A.ID, A.CYR_NAME, A.GENERICA, A.ACTIVE_QUANTITY, W.UNITS, S.FREE_LEFT, Z.NZOK_CODE, I.ADDITIONAL_INFO,
               G.NAME, P.NAME, H.NAME, U.FACTOR, M.FACTOR, N.NAME, A.MIN_RESERVE, A.MAX_RESERVE,
               (SELECT FIRST 1 L.BUY_PRICE
                FROM DELIVERY_ITEM L
                LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
                WHERE L.ARTICLEID = A.ID AND D.DEL_TYPE_ID + 0 IN (1, 3)
                ORDER BY D.DEL_DATE DESC, L.ID DESC)
        FROM (%1) W
        LEFT JOIN ARTICLE A ON A.ID = W.ARTICLE_ID
        LEFT JOIN ARTICLE_STOCK S ON S.ID = A.ID
        LEFT JOIN ARTICLE_NZOK Z ON Z.ID = A.ID
        LEFT JOIN ARTICLE_INFO I ON I.ID = A.ID
        LEFT JOIN ARTICLE_GROUP G ON G.ID = A.GROUP_ID
        LEFT JOIN PRODUCER P ON P.ID = A.PRODUCER_ID
        LEFT JOIN SHELF H ON H.ID = A.SHELF_ID
        LEFT JOIN MEASURE U ON U.ARTICLE_ID = A.ID AND U.IS_ATOMIC = 'T'
        LEFT JOIN MEASURE M ON M.ID = A.AUTO_DELIVERY_MEASURE_ID
        LEFT JOIN MEASURE_NAME N ON N.ID = M.MEASURE_NAME_ID)")
                    .arg(Wanted),
                Params);
}

void ProposeBare(benchmark::State& State)
{
    const TOrderParams Params = LastMonth();
    for (auto _ : State)
        ReadByHand(SoldSince, {{"SINCE", Params.Period.From}});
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

// Reads a page of the window in which articles are selected.
void ReadPage(benchmark::State& State, const std::function<void(TQuery& Articles)>& Read)
{
    const TOrderParams Params = LastMonth();
    const QScopedValueRollback<decltype(TForm::BeforeModal)> Buyer(TForm::BeforeModal, [&](TForm& List) {
        auto& Articles = static_cast<TQuery&>(*List.findChild<TGrid*>("dgrRecords")->DataSet());
        for (auto _ : State)
            Read(Articles);
        return true;
    });
    ChooseArticles(Params, 0, nullptr);
}

constexpr int PageRows = 50;

void PageBare(benchmark::State& State)
{
    ReadPage(State, [](TQuery& Articles) {
        TStatement Rows(DM->MainTransaction, Articles.Sql());
        for (const QString& Name : Rows.ParameterNames())
            Rows.Bind(Name, Articles.Param(Name));
        Rows.Execute();
        for (int Row = 0; Row < PageRows && Rows.Fetch(); ++Row)
            benchmark::DoNotOptimize(Rows.Value(1));
    });
}

void Page(benchmark::State& State)
{
    ReadPage(State, [](TQuery& Articles) {
        Articles.Refresh();
        Articles.Fetch(PageRows);
        benchmark::DoNotOptimize(Articles.Value(PageRows - 1, 1));
    });
}

constexpr int FirstArticle = 100001;

void ChosenBare(benchmark::State& State)
{
    OpenPharmacy(EPharmacy::Large);
    for (auto _ : State)
        ReadByHand("SELECT ID ARTICLE_ID, 0 UNITS FROM ARTICLE WHERE ID BETWEEN :FIRST AND :LAST",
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
    const TParams Since{{"SINCE", LastMonth().Period.From}};
    for (auto _ : State) {
        Rows(SoldSince, Since);
        Rows(R"(SELECT I.ARTICLE_ID, C.DELTA_QUANTITY
                FROM SALE_COR H
                JOIN SALE S ON S.ID = H.SALE_ID
                JOIN SALE_COR_ITEM C ON C.SALE_COR_ID = H.ID
                JOIN SALE_ITEM I ON I.ID = C.SALE_ITEM_ID
                WHERE S.SALE_DATE >= :SINCE AND S.SALE_TYPE_ID + 0 = 1)",
             Since);
    }
}

void Period(benchmark::State& State)
{
    const TOrderParams Params = LastMonth();
    for (auto _ : State)
        Rows("SELECT * FROM SP_DEMAND(1, :FROM_TIME, :TO_TIME)",
             {{"FROM_TIME", Params.Period.From}, {"TO_TIME", Params.Period.To}});
}

// Suppliers with price lists of 50,000 goods each; the first is the distributor.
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

constexpr int OrdersInChain = 1000;

// A chain in which each delivery of the large pharmacy was ordered from the central store.
TSimulatedChain& ChainWithOrders()
{
    OpenPharmacy(EPharmacy::Large);
    static TTestChain Chain;
    for (int At = 1; At <= OrdersInChain; ++At)
        Chain.Orders.insert(At, {900, 1, "", {{FirstArticle, 1}}, 2, 100000 + At});
    return Chain;
}

void ListedBare(benchmark::State& State)
{
    ChainWithOrders();
    const QDateTime Today = QDate::currentDate().startOfDay();
    const QByteArray Reply = GetCentralOrdersReport(Today, Today.addDays(1), -1).Text.toUtf8();
    for (auto _ : State) {
        benchmark::DoNotOptimize(TXMLDocument::FromBytes(Reply));
        Rows("SELECT ID, DOCUMENT_NO, DEL_TYPE_ID FROM DELIVERY WHERE ID BETWEEN 100001 AND :LAST",
             {{"LAST", 100000 + OrdersInChain}});
    }
}

void Listed(benchmark::State& State)
{
    ChainWithOrders();
    const std::unique_ptr<TForm> List(NewCentralStoreOrdersForm());
    List->show();
    TAction& Refresh = *List->findChild<TAction*>("acRefresh");
    for (auto _ : State)
        Refresh.Execute();
    if (List->findChild<TGrid*>()->DataSet()->RowCount() != OrdersInChain)
        State.SkipWithError("not all orders are listed");
}

BENCHMARK(ProposeBare)->Unit(benchmark::kMillisecond);
BENCHMARK(ProposeOrder)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();
BENCHMARK(PageBare)->Unit(benchmark::kMicrosecond);
BENCHMARK(Page)->Unit(benchmark::kMicrosecond);
BENCHMARK(ChosenBare)->Unit(benchmark::kMillisecond);
BENCHMARK(Chosen)->Unit(benchmark::kMillisecond);
BENCHMARK(PeriodBare)->Unit(benchmark::kMillisecond);
BENCHMARK(Period)->Unit(benchmark::kMillisecond);
BENCHMARK(ComparedBare)->Unit(benchmark::kMillisecond);
BENCHMARK(CompareLines)->Unit(benchmark::kMillisecond);
BENCHMARK(Typed);
BENCHMARK(ListedBare)->Unit(benchmark::kMillisecond);
BENCHMARK(Listed)->Unit(benchmark::kMillisecond);

} // namespace
