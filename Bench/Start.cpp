#include "Src/main-window/Start.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/main-window/MainFrm.h"
#include "Tests/Support/TestDatabase.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QFileInfo>
#include <QMenuBar>

#include <benchmark/benchmark.h>

// The time until the user sees the login dialog, without the two moments for which the splash screen stays to
// be read. The second benchmark is the least that any program with a window and a database has to do.

static void StartToLogin(benchmark::State& State)
{
    const TTestDatabase Pharmacy;
    const TAppOptionsOwner Options = OpenAppOptions(Pharmacy.Path() + ".ini");
    AppOptions->SetDatabaseFolder(QFileInfo(Pharmacy.Path()).path());
    AppOptions->SetUseLocalIfServer(true);
    SplashPauseMs = 100;
    QCoreApplication::setApplicationVersion(TAVORIN_VERSION);
    for (auto _ : State) {
        QElapsedTimer Watch;
        Watch.start();
        TMainForm Main;
        TDM Module;
        TForm::BeforeModal = [&](TForm& Login) {
            QCoreApplication::processEvents();
            State.SetIterationTime(Watch.nsecsElapsed() / 1e9 - 2 * SplashPauseMs / 1e3);
            Login.close();
            return true;
        };
        Main.Start();
    }
}
BENCHMARK(StartToLogin)->UseManualTime()->Unit(benchmark::kMillisecond);

static void BareWindowAndConnection(benchmark::State& State)
{
    const TTestDatabase Pharmacy;
    for (auto _ : State) {
        QMainWindow Main;
        Main.resize(1024, 720);
        Main.menuBar()->addMenu("Файл")->addAction("Изход");
        TDatabase Database;
        Database.Connect(Pharmacy.Path());
        TTransaction Transaction(Database);
        Transaction.Start();
        Main.show();
        QCoreApplication::processEvents();
    }
}
BENCHMARK(BareWindowAndConnection)->Unit(benchmark::kMillisecond);

// One workstation sends an event, and all others receive it. While they wait, they use no processor time.
static void EventReachesEveryWorkstation(benchmark::State& State)
{
    const TTestDatabase Pharmacy;
    std::vector<std::unique_ptr<TDM>> Workstations;
    int Heard = 0;
    for (int At = 0; At < State.range(0); ++At) {
        auto& Module = Workstations.emplace_back(std::make_unique<TDM>());
        Module->Connect(Pharmacy.Path(), "SYSDBA", {});
        QObject::connect(&Module->Events, &TDatabaseEvents::Happened, [&] { ++Heard; });
    }
    for (auto _ : State) {
        Heard = 0;
        PostDatabaseEvent("INV_REFRESH");
        while (Heard < State.range(0))
            QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    }
}
BENCHMARK(EventReachesEveryWorkstation)->Arg(1)->Arg(20)->Unit(benchmark::kMillisecond);
