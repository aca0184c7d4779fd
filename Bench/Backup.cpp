// Backing up and restoring the large pharmacy. Each may take 1.2 times as long as by the database's own tool.

#include "Bench/LargePharmacy.h"
#include "Src/back-office/BackOffice.h"
#include "Src/core/database/DatabaseBackup.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/workstation/AppOptions.h"

#include <QProcess>

#include <benchmark/benchmark.h>

namespace {

QString BackupFile()
{
    OpenPharmacy(EPharmacy::Large);
    AppOptions->SetDatabaseFolder(QFileInfo(DM->MainDatabase.Path()).path());
    AppOptions->SetUseLocalIfServer(true);
    return DatabaseFile() + ".gbk";
}

void RunTool(benchmark::State& State, const QStringList& Arguments)
{
    for (auto _ : State)
        if (QProcess::execute("gbak", QStringList{"-user", "SYSDBA"} + Arguments) != 0)
            State.SkipWithError("the tool failed");
}

void BackupByTool(benchmark::State& State)
{
    const QString File = BackupFile();
    RunTool(State, {"-b", DatabaseFile(), File});
}

void BackupByProgram(benchmark::State& State)
{
    const QString File = BackupFile();
    for (auto _ : State)
        BackupDatabase(File);
}

// These two restore the file that the benchmarks above have made.
void RestoreByTool(benchmark::State& State)
{
    const QString File = BackupFile();
    RunTool(State, {"-c", File, DatabaseFile() + ".copy"});
}

void RestoreByProgram(benchmark::State& State)
{
    const QString File = BackupFile();
    QCoreApplication::setApplicationVersion(TAVORIN_VERSION);
    DM->MainDatabase.Disconnect();
    for (auto _ : State)
        RestoreDatabase({File});
}

BENCHMARK(BackupByTool)->Unit(benchmark::kSecond)->UseRealTime()->Iterations(1);
BENCHMARK(BackupByProgram)->Unit(benchmark::kSecond)->UseRealTime()->Iterations(1);
BENCHMARK(RestoreByTool)->Unit(benchmark::kSecond)->UseRealTime()->Iterations(1);
BENCHMARK(RestoreByProgram)->Unit(benchmark::kSecond)->UseRealTime()->Iterations(1);

} // namespace
