// Sending a hundred packs of a saved sale in bulk, and storing the results. It may take one and a half times
// as long as the bare requests, with the pause that the verification system demands before each poll. The
// argument is this pause in ms; without a pause only the program's own work is measured.

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/verification/bulk/BulkWorker.h"
#include "Src/verification/packs/PackRegistry.h"
#include "Tests/Peers/gateway/GatewayFixture.h"
#include "Tests/Support/TestDatabase.h"

#include <QEventLoop>

#include <benchmark/benchmark.h>

namespace {

class TPharmacyWithGateway {
public:
    explicit TPharmacyWithGateway(int PollPause)
    {
        FModule.Connect(FPharmacy.Path(), "SYSDBA", {});
        FGeneral.emplace();
        FGateway.emplace().Verification.PollsBeforeResults = 0;
        GatewayTimes.BulkPoll = PollPause;
    }

    QList<TProductInfo> NewPacks()
    {
        QList<TProductInfo> Packs;
        while (Packs.size() < 100)
            Packs.append({SampleProductCode, QString::number(++FSerial), "L7", "291231", pcsGS1});
        return Packs;
    }

private:
    TTestDatabase FPharmacy;
    const TAppOptionsOwner FOptions = OpenAppOptions(FPharmacy.Path() + ".ini");
    TDM FModule;
    std::optional<TAppGeneralOptions> FGeneral;
    std::optional<TTestGateway> FGateway;
    int FSerial = 0;
};

void BareRequests(benchmark::State& State)
{
    TPharmacyWithGateway Pharmacy(int(State.range()));
    TBgMVOClient Client;
    for (auto _ : State) {
        const QString Location = Client.PostBulk(Pharmacy.NewPacks(), psSupplied).ResponseLocation;
        QThread::msleep(State.range());
        Client.GetBulkResults(Location);
    }
}

void PendingPacksOfASale(benchmark::State& State)
{
    TPharmacyWithGateway Pharmacy(int(State.range()));
    const QVariantList Sold = GetQueryValue("SELECT FIRST 1 ID, SALE_ID FROM SALE_ITEM").toList();
    for (auto _ : State) {
        State.PauseTiming();
        ChangeDatabase({}, [&] {
            TEMVSSaleItemInfo Line;
            for (const TProductInfo& Pack : Pharmacy.NewPacks())
                Line.AddPack({.PackID = RegisterEMVSPack(Pack, {})});
            Line.SaveToDB(Sold[0].toInt());
        });
        State.ResumeTiming();

        TBgMVOBulkWorker Worker(*TBulkOperation::RegisterPending(pdSale, Sold[1].toInt(), psSupplied));
        QEventLoop Running;
        Worker.OnEnd = [&] { Running.quit(); };
        Worker.start();
        Running.exec();
        if (!Worker.HasResults())
            State.SkipWithError("no results");
    }
}

void WithAndWithoutPause(benchmark::internal::Benchmark* Run)
{
    Run->Arg(TGatewayTimes().BulkPoll)->Arg(0)->Iterations(3)->UseRealTime()->Unit(benchmark::kMillisecond);
}

} // namespace

BENCHMARK(BareRequests)->Apply(WithAndWithoutPause);
BENCHMARK(PendingPacksOfASale)->Apply(WithAndWithoutPause);
