// The time from the commit of a sale with ten lines until its receipt is closed and the number stored. It may
// be 1.2 times what the frames need on the wire (of_wire). longest_stall_ms is the longest time for which the
// windows didn't react.

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/fiscal/receipts/PrintReceipt.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Tests/Peers/fiscal/PseudoTerminal.h"
#include "Tests/Support/TestDatabase.h"

#include <QElapsedTimer>
#include <QTimer>

#include <benchmark/benchmark.h>

#include <thread>

namespace {

TReceiptSource LastSale()
{
    TReceiptSource Sale{
        .DocumentID = GetQueryValue("SELECT MAX(ID) FROM SALE").toInt(), .Total = 54, .Discount = 10};
    Sale.Lines.fill({.Name = "Аспирин Протект 100 мг",
                     .Measure = "оп.",
                     .Quantity = 3,
                     .Gross = 6,
                     .Total = 6,
                     .VAT = 20},
                    10);
    return Sale;
}

void SaleToReceipt(benchmark::State& State, const char* Family, int DeviceType)
{
    TTestDatabase Pharmacy;
    const TAppOptionsOwner Options = OpenAppOptions(Pharmacy.Path() + ".ini");
    TDM Module;
    Module.Connect(Pharmacy.Path(), "SYSDBA", {});
    const TAppGeneralOptions General;

    TPseudoTerminal Terminal;
    Terminal.BaudRate = static_cast<int>(State.range(0));
    const auto Device = MakeSimulatedDevice(Family);
    std::thread Server([&] { Terminal.Serve(*Device); });
    qputenv("COM1", Terminal.Path().toLocal8Bit());
    Options->SetN18FiscalDeviceConnected(true);
    Options->SetN18FDDeviceType(DeviceType);
    Options->SetN18FDCOMBaudRate(Terminal.BaudRate);
    Options->SetN18WorkStationID(1);

    QElapsedTimer SinceTick;
    qint64 LongestStall = 0;
    QTimer Ticks;
    Ticks.callOnTimeout([&] { LongestStall = std::max(LongestStall, SinceTick.restart()); });
    Ticks.start(5);

    const TReceiptSource Sale = LastSale();
    TN18Document Document;
    Document.Load(Sale.DocumentID);
    std::chrono::duration<double> Taken{};
    for (auto _ : State) {
        ChangeDatabase({}, [&] {
            ExecSQL("UPDATE SALE SET IS_TICKET_PRINTED = 'F' WHERE ID = :ID", {{"ID", Sale.DocumentID}});
        });
        SinceTick.start();
        const auto Start = std::chrono::steady_clock::now();
        if (PrintReceipt(Sale, Document) != EReceipt::Printed)
            State.SkipWithError("the receipt failed");
        const std::chrono::duration<double> Time = std::chrono::steady_clock::now() - Start;
        LongestStall = std::max(LongestStall, SinceTick.elapsed()); // the last stall may end without a tick
        State.SetIterationTime(Time.count());
        Taken += Time;
    }
    Terminal.Stop();
    Server.join();
    State.counters["of_wire"] = Taken / Terminal.WireTime();
    State.counters["longest_stall_ms"] = static_cast<double>(LongestStall);
}

void Speeds(benchmark::internal::Benchmark* Benchmark)
{
    Benchmark->Arg(115200)->Arg(9600)->UseManualTime()->MinTime(2)->Unit(benchmark::kMillisecond);
}

} // namespace

BENCHMARK_CAPTURE(SaleToReceipt, datecs, "datecs", 2)->Apply(Speeds);
BENCHMARK_CAPTURE(SaleToReceipt, tremol, "tremol", 5)->Apply(Speeds);
BENCHMARK_CAPTURE(SaleToReceipt, datecs_x, "datecs-x", 6)->Apply(Speeds);
