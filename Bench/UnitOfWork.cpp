// The statements of a sale with seven lines on a server, as a unit of work and as bare prepared statements
// with their commit. The unit may take one and a half times the time and the round trips. When five tills
// sell without a pause, none may be refused, and the busiest may sell one and a half times as much as the
// least busy. The 20,000th sale may take 1.2 times as long as the first.

#include "Platform/db/Statement.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/database/StockLedger.h"
#include "Tests/Folders.h"
#include "Tests/Support/TestServer.h"

#include <QTcpServer>
#include <QTcpSocket>

#include <benchmark/benchmark.h>

namespace {

constexpr int Lines = 7;
constexpr char NextNumber[] =
    "SELECT FIRST 1 DOCUMENT_NO + 1 FROM SALE WHERE SALE_TYPE_ID = 1 ORDER BY SALE_TYPE_ID DESC, DOCUMENT_NO DESC";
constexpr char InsertSale[] = R"(INSERT INTO SALE (ID, SALE_TYPE_ID, SALE_DATE, DOCUMENT_NO)
                                 VALUES (NEXT VALUE FOR SALE_ID, 1, CURRENT_TIMESTAMP, :NUMBER)
                                 RETURNING ID)";
constexpr char InsertLine[] =
    R"(INSERT INTO SALE_ITEM (ID, SALE_ID, ARTICLE_ID, DELIVERY_ITEM_ID, GIVEN_QUANTITY, UNIT_SALE_PRICE)
       VALUES (NEXT VALUE FOR SALE_ITEM_ID, :SALE, 1, :LOT, 1, 5))";

// Passes the traffic between program and server on, and counts how often the program waits for an answer.
class TWire : public QThread {
public:
    explicit TWire(quint16 ServerPort) : FServerPort(ServerPort)
    {
        start();
        Port.wait(0);
    }
    ~TWire() override
    {
        quit();
        wait();
    }

    std::atomic<quint16> Port = 0;
    std::atomic<int> RoundTrips = 0;

private:
    void run() override
    {
        QTcpServer Door;
        QTcpSocket Server;
        bool Asked = false;
        connect(&Door, &QTcpServer::newConnection, [&] {
            QTcpSocket* Client = Door.nextPendingConnection();
            Server.connectToHost(QHostAddress::LocalHost, FServerPort);
            Server.waitForConnected();
            for (QTcpSocket* Each : {Client, &Server})
                Each->setSocketOption(QAbstractSocket::LowDelayOption, 1);
            connect(Client, &QTcpSocket::readyRead, [&, Client] {
                Asked = true;
                Server.write(Client->readAll());
            });
            connect(&Server, &QTcpSocket::readyRead, [&, Client] {
                RoundTrips += std::exchange(Asked, false);
                Client->write(Server.readAll());
            });
        });
        Door.listen(QHostAddress::LocalHost);
        Port = Door.serverPort();
        Port.notify_one();
        exec();
    }

    quint16 FServerPort;
};

struct TTillOnServer {
    TTillOnServer()
    {
        Module.Connect(Server.PathThrough(Wire.Port), "SYSDBA", TTestServer::Password);
        ChangeDatabase({}, [] {
            ExecSQL(
                "UPDATE DELIVERY_ITEM SET QUANTITY = QUANTITY + 1000000, QUANTITY_LEFT = QUANTITY_LEFT + 1000000");
        });
    }

    void Measure(benchmark::State& State, const std::function<void()>& Sell)
    {
        Sell();
        const int Before = Wire.RoundTrips;
        for (auto _ : State)
            Sell();
        State.counters["round_trips"] =
            benchmark::Counter(Wire.RoundTrips - Before, benchmark::Counter::kAvgIterations);
    }

    TTestServer Server{BuildPath("sample.fdb")};
    TWire Wire{Server.Port()};
    TDM Module;
};

void SellInUnit()
{
    ChangeDatabase({lkSales, lkStock, lkArticles, lkMoves}, [] {
        const QVariant Sale = GetQueryValue(InsertSale, {{"NUMBER", GetQueryValue(NextNumber)}});
        for (int Lot = 1; Lot <= Lines; ++Lot) {
            Check(TakeQuantity(Lot, 1), "The lot is empty");
            ExecSQL(InsertLine, {{"SALE", Sale}, {"LOT", Lot}});
        }
    });
}

void SaleBare(benchmark::State& State)
{
    TTillOnServer Till;
    TTransaction Own(DM->MainDatabase);
    TStatement Number(Own, NextNumber), Sale(Own, InsertSale), Line(Own, InsertLine),
        Take(Own, "EXECUTE PROCEDURE SP_TAKE_QUANTITY (:LOT, 1)");
    Till.Measure(State, [&] {
        Number.Execute();
        Number.Fetch();
        Sale.Bind(0, Number.Value(0));
        Number.CloseCursor();
        Sale.Execute();
        Line.Bind(0, Sale.Value(0));
        for (int Lot = 1; Lot <= Lines; ++Lot) {
            Take.Bind(0, Lot);
            Take.Execute();
            Line.Bind(1, Lot);
            Line.Execute();
        }
        Own.Commit();
    });
}

void SaleInUnit(benchmark::State& State)
{
    TTillOnServer().Measure(State, SellInUnit);
}

void SaleAfter20000(benchmark::State& State)
{
    TTillOnServer Till;
    for (int Sale = 0; Sale < 20000; ++Sale)
        SellInUnit();
    Till.Measure(State, SellInUnit);
}

// Runs one of the five tills in a process of its own. It prints
// how much it sold, what was refused, and its longest sale.
void OneTill(benchmark::State& State)
{
    const QString Path = qEnvironmentVariable("TAVORIN_TILL");
    if (Path.isEmpty())
        return State.SkipWithError("FiveTills starts this");
    TDM Module;
    Module.Connect(Path, "SYSDBA", TTestServer::Password);
    int Sold = 0, Refused = 0;
    qint64 Longest = 0;
    for (auto _ : State)
        for (const QDeadlineTimer End(10000); !End.hasExpired();) {
            QElapsedTimer Clock;
            Clock.start();
            try {
                SellInUnit();
                ++Sold;
            } catch (const ELocked&) {
                ++Refused;
            }
            Longest = std::max(Longest, Clock.elapsed());
        }
    printf("\ntill %d %d %lld\n", Sold, Refused, Longest);
}

void FiveTills(benchmark::State& State)
{
    const TTillOnServer Stocked;
    qputenv("TAVORIN_TILL", Stocked.Server.Path().toUtf8());
    std::array<QProcess, 5> Tills;
    for (auto _ : State) {
        for (QProcess& Till : Tills)
            Till.start(QCoreApplication::applicationFilePath(), {"--benchmark_filter=OneTill"});
        for (QProcess& Till : Tills)
            Till.waitForFinished(60000);
    }
    qunsetenv("TAVORIN_TILL");
    std::multiset<double> Sold;
    for (QProcess& Till : Tills) {
        const QStringList Told = QString(Till.readAll()).section("\ntill ", 1).section('\n', 0, 0).split(' ');
        Sold.insert(Told.value(0).toDouble());
        State.counters["refused"].value += Told.value(1).toDouble();
        State.counters["longest_ms"] =
            std::max<double>(State.counters["longest_ms"], Told.value(2).toDouble());
    }
    State.counters["least_sold"] = *Sold.begin();
    State.counters["most_sold"] = *Sold.rbegin();
}

BENCHMARK(SaleBare)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(500);
BENCHMARK(SaleInUnit)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(500);
BENCHMARK(SaleAfter20000)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(500);
BENCHMARK(FiveTills)->Unit(benchmark::kSecond)->UseRealTime()->Iterations(1);
BENCHMARK(OneTill)->Iterations(1);

} // namespace
