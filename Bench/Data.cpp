// Reading a long list by the bare client library, by our data set and by Qt's own driver.

#include "Platform/db/Database.h"
#include "Platform/db/FirebirdApi.h"
#include "Platform/db/Query.h"
#include "Platform/db/Routines.h"
#include "Platform/db/Statement.h"

#include <QSqlDatabase>
#include <QSqlQuery>
#include <QTemporaryDir>

#include <benchmark/benchmark.h>

#include <malloc.h>

namespace {

constexpr int Rows = 100000;
const char* const Sql = "SELECT * FROM LIST";

// 100,000 rows of 12 columns, like a list of articles.
class TLongList {
public:
    TLongList()
    {
        Database.Create(Path);
        ExecuteScript(
            Main,
            R"(CREATE TABLE LIST (ID INTEGER, CODE VARCHAR(20), NAME VARCHAR(100), LATIN_NAME VARCHAR(100),PRICE NUMERIC(18,4),
                 BUY_PRICE NUMERIC(18,4), LEFT_QNT INTEGER, EXPIRES DATE, GROUP_ID INTEGER,IS_ACTIVE CHAR(1),
                 RATE DOUBLE PRECISION, CHANGED TIMESTAMP);)");
        Main.Commit();
        Execute(
            Main,
            QString(
                R"(EXECUTE BLOCK AS DECLARE I INTEGER = 0; BEGIN WHILE (I < %1) DO BEGIN I = I + 1;INSERT INTO LIST
                   VALUES (:I, :I, 'Парацетамол таблетки 500 мг x ' || :I, 'Paracetamol tabl. ' || :I,3.25,
                     2.10, 17, DATE '2027-01-31', 4, 'T', 0.5, CURRENT_TIMESTAMP); END END)")
                .arg(Rows));
        Main.Commit();
    }

    QTemporaryDir Folder;
    QString Path = Folder.filePath("bench.fdb");
    TDatabase Database;
    TTransaction Main{Database};
};

TLongList& List()
{
    static TLongList Instance;
    return Instance;
}

// The least work that reads every row: the client library fills the same buffer again and again.
void BareLibrary(benchmark::State& State)
{
    TStatement Statement(List().Main, Sql);
    for (auto _ : State) {
        Statement.Execute();
        int Count = 0;
        while (Statement.Fetch())
            ++Count;
        if (Count != Rows)
            State.SkipWithError("rows are missing");
    }
}
BENCHMARK(BareLibrary)->Unit(benchmark::kMillisecond);

// Also tells how much memory the rows take, as a multiple of the bytes in their values.
void DataSetThatKeepsAll(benchmark::State& State)
{
    constexpr double FixedBytes = 49;
    const double OwnBytes =
        FixedBytes * Rows +
        FirstValue(List().Main,
                   "SELECT SUM(OCTET_LENGTH(CODE) + OCTET_LENGTH(NAME) + OCTET_LENGTH(LATIN_NAME)) FROM LIST")
            .toDouble();
    TQuery Query(List().Main, Sql);
    Query.Open();
    const size_t Before = mallinfo2().uordblks + mallinfo2().hblkhd;
    Query.RowCount();
    State.counters["memory"] =
        static_cast<double>(mallinfo2().uordblks + mallinfo2().hblkhd - Before) / OwnBytes;
    Query.Close();
    for (auto _ : State) {
        Query.Open();
        if (Query.RowCount() != Rows)
            State.SkipWithError("rows are missing");
        Query.Close();
    }
}
BENCHMARK(DataSetThatKeepsAll)->Unit(benchmark::kMillisecond);

void FirstPage(benchmark::State& State)
{
    TQuery Query(List().Main, Sql);
    for (auto _ : State) {
        Query.Open();
        Query.Fetch(50);
        benchmark::DoNotOptimize(Query.Value(49, 2));
        Query.Close();
    }
}
BENCHMARK(FirstPage)->Unit(benchmark::kMillisecond);

void QtDriverThatKeepsAll(benchmark::State& State)
{
    const QString Path = List().Path;
    QSqlDatabase Database = QSqlDatabase::addDatabase("QIBASE", "bench");
    Database.setDatabaseName(Path);
    Database.setUserName("SYSDBA");
    if (!Database.open())
        return State.SkipWithError("Qt's driver can't open the database");
    for (auto _ : State) {
        QSqlQuery Query(Sql, Database);
        int Count = 0;
        while (Query.next())
            ++Count;
        if (Count != Rows)
            State.SkipWithError("rows are missing");
    }
}
BENCHMARK(QtDriverThatKeepsAll)->Unit(benchmark::kMillisecond);

} // namespace
