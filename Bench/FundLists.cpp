// Taking over a list of the fund may take one and a half times as long as the bare inserts with their commit.
// A list of medicines with 400 changes may take twice its bare statements. Sales wait for the locks that this
// needs, so it may hold them for five seconds.

#include "Bench/LargePharmacy.h"
#include "Platform/db/Statement.h"
#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/nzok-lists/files/ApplyFundList.h"

#include <QElapsedTimer>
#include <QTemporaryDir>

#include <benchmark/benchmark.h>

namespace {

int Day = 0; // each list is newer than the one before

QString Written(const QTemporaryDir& Folder, const char* Name, const char* Ending, const QStringList& Lines)
{
    const QString FileName =
        Folder.filePath(Name + QDate(2040, 1, 1).addDays(Day++).toString("dd-MM-yyyy") + Ending);
    WriteFile(FileName, [&](QIODevice& File) { WriteAll(File, ToWin1251(Lines.join("\r\n") + "\r\nEOF")); });
    return FileName;
}

double Seconds(const std::function<void()>& Work)
{
    QElapsedTimer Clock;
    Clock.start();
    Work();
    return Clock.nsecsElapsed() / 1e9;
}

constexpr int LinkCount = 60000, PersonCount = 1000000;

QStringList LinkLines()
{
    QStringList Lines;
    for (int At = 0; At < LinkCount; ++At)
        Lines += QString("X%1|I%2|").arg(At % 4000, 4, 10, QChar('0')).arg(At / 4000 + 10);
    return Lines;
}

void LinksBare(benchmark::State& State)
{
    OpenPharmacy(EPharmacy::Large);
    for (auto _ : State)
        ChangeDatabase({}, [] {
            ExecSQL("DELETE FROM DRUG_DISEASE");
            TStatement Link(DM->MainTransaction,
                            "INSERT INTO DRUG_DISEASE (ID, NZOK_CODE, MKB) VALUES (?, ?, ?)");
            TStatement History(DM->MainTransaction,
                               "INSERT INTO NHIF_DRUG_DIS_HIST (ID, NHIF_PERIOD_ID, NZOK_CODE, MKB) "
                               "VALUES (NEXT VALUE FOR NHIF_DRUG_DIS_HIST_ID, -1, ?, ?)");
            for (int At = 0; At < LinkCount; ++At) {
                const QString Code = QString("X%1").arg(At % 4000, 4, 10, QChar('0')), MKB = "I10";
                Link.Bind(0, At);
                Link.Bind(1, Code);
                Link.Bind(2, MKB);
                Link.Execute();
                History.Bind(0, Code);
                History.Bind(1, MKB);
                History.Execute();
            }
        });
}

void Links(benchmark::State& State)
{
    OpenPharmacy(EPharmacy::Large);
    const QTemporaryDir Folder;
    for (auto _ : State) {
        const QString List = Written(Folder, "Drug-MKB-", ".idl", LinkLines());
        State.SetIterationTime(Seconds([&] { ApplyFundList(ukDrugDisease, List); }));
    }
}

void PeopleBare(benchmark::State& State)
{
    OpenPharmacy(EPharmacy::Large);
    for (auto _ : State)
        ChangeDatabase({}, [] {
            ExecSQL("DELETE FROM VOID_PATIENTS");
            TStatement Person(DM->MainTransaction, "INSERT INTO VOID_PATIENTS (EGN) VALUES (?)");
            for (int At = 0; At < PersonCount; ++At) {
                Person.Bind(0, QString::number(4000000000 + qint64(At) * 997));
                Person.Execute();
            }
        });
}

void People(benchmark::State& State)
{
    OpenPharmacy(EPharmacy::Large);
    const QTemporaryDir Folder;
    QStringList Lines;
    for (int At = 0; At < PersonCount; ++At)
        Lines += QString::number(4000000000 + qint64(At) * 997);
    const QString List = Written(Folder, "", ".txt", Lines);
    for (auto _ : State)
        State.SetIterationTime(Seconds([&] { ApplyFundList(ukVoidPatients, List); }));
}

// The present medicines as a list of the fund. Every tenth one has another price.
QStringList MedicineLines(int Price)
{
    QStringList Lines;
    ForEachRow(DM->MainTransaction, R"(
        SELECT N.NZOK_CODE, N.QUANTITY_PER_PACK, MN.NAME
        FROM ARTICLE_NZOK N
        INNER JOIN MEASURE M ON M.ARTICLE_ID = N.ID AND M.IS_ATOMIC = 'T'
        INNER JOIN MEASURE_NAME MN ON MN.ID = M.MEASURE_NAME_ID
        WHERE N.QUANTITY_PER_PACK = M.FACTOR)",
               {}, [&](const TStatement& Row) {
                   const bool Changes = Lines.size() % 10 == 0;
                   Lines +=
                       QString("C08|x|%1|Лек %1|П|5 мг|х %2|%2|%3||1|0|1|0|2.00|0|0|%4.00|1.00|0|")
                           .arg(Row.Value(0).toString(), Row.Value(1).toString(), Row.Value(2).toString())
                           .arg(Changes ? Price : 9);
               });
    return Lines;
}

void MedicinesBare(benchmark::State& State)
{
    OpenPharmacy(EPharmacy::Large);
    const QStringList IDs =
        FillStringsFromQuery("SELECT FIRST 4000 ID FROM ARTICLE_NZOK ORDER BY ID DESC", "ID");
    int Price = 10;
    for (auto _ : State)
        ChangeDatabase({lkArticles}, [&] {
            ForEachRow(
                DM->MainTransaction,
                "SELECT N.*, A.NAME, M.FACTOR, MN.NAME FROM ARTICLE_NZOK N JOIN ARTICLE A ON A.ID = N.ID "
                "LEFT JOIN MEASURE M ON M.ARTICLE_ID = N.ID AND M.IS_ATOMIC = 'T' "
                "LEFT JOIN MEASURE_NAME MN ON MN.ID = M.MEASURE_NAME_ID",
                {}, [](const TStatement& Row) { benchmark::DoNotOptimize(Row.Value(0)); });
            ExecSQL(R"(UPDATE ARTICLE_NZOK
                       SET MAX_PRICE_OLD = MAX_PRICE
                       WHERE IS_ACTIVE = 'T' AND MAX_PRICE_OLD IS DISTINCT FROM MAX_PRICE)");
            for (int At = 0; At < IDs.size(); At += 10)
                ExecSQL("UPDATE ARTICLE_NZOK SET MAX_PRICE = :PRICE WHERE ID = :ID",
                        {{"PRICE", ++Price}, {"ID", IDs[At].toInt()}});
            ExecSQL("INSERT INTO NHIF_PERIOD (ID, START_DATE) VALUES (:ID, :DAY)",
                    {{"ID", 100000 + Price}, {"DAY", QDate(2090, 1, 1).addDays(Price)}});
            ExecSQL("EXECUTE PROCEDURE SP_ADD_NHIF_ARTICLES(:ID)", {{"ID", 100000 + Price}});
            for (int At = 0; At < IDs.size(); ++At)
                ExecSQL(R"(INSERT INTO NHIF_ART_NZOK_NAME_HIST (
                               ID, NHIF_PERIOD_ID, NZOK_CODE, TRADE_NAME, ACTIVE_QUANTITY, PACKING, DRUG_FORM, FULL_NAME)
                           VALUES (
                               NEXT VALUE FOR NHIF_ART_NZOK_NAME_HIST_ID, -1,
                               'XA000', :NAME, '5 мг', 'х 10', 'табл.', :NAME))",
                        {{"NAME", "Лекарство " + IDs[At]}});
        });
}

void Medicines(benchmark::State& State)
{
    OpenPharmacy(EPharmacy::Large);
    const QTemporaryDir Folder;
    ApplyFundList(ukDrugs, Written(Folder, "DrugsNew-", ".ndu", MedicineLines(9)));
    ClearOldVersions({"ARTICLE", "ARTICLE_NZOK"}); // the first list has renamed every medicine
    int Price = 10;
    for (auto _ : State) {
        Day += 16; // the next half-month
        const QString List = Written(Folder, "DrugsNew-", ".ndu", MedicineLines(++Price));
        State.SetIterationTime(Seconds([&] { ApplyFundList(ukDrugs, List); }));
    }
}

} // namespace

BENCHMARK(LinksBare)->Unit(benchmark::kMillisecond)->Iterations(3);
BENCHMARK(Links)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(3);
BENCHMARK(MedicinesBare)->Unit(benchmark::kMillisecond)->Iterations(5);
BENCHMARK(Medicines)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(5);
BENCHMARK(PeopleBare)->Unit(benchmark::kMillisecond)->Iterations(1);
BENCHMARK(People)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(1);
