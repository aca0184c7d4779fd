#include "Src/fiscal/devices/FiscalPrinter.h"
#include "Src/fiscal/wire/FiscalDevicePort.h"
#include "Tests/Peers/fiscal/PseudoTerminal.h"

#include <benchmark/benchmark.h>

#include <thread>

namespace {

using TClock = std::chrono::steady_clock;

struct TFrame {
    QByteArray Request;
    qsizetype ReplySize;
};

// Keeps every frame, and the number of bytes that answered it.
class TNotingPort : public TSerialPort {
public:
    TNotingPort(const QString& Name, int BaudRate, QList<TFrame>& Frames)
        : TSerialPort(Name, BaudRate), FFrames(Frames)
    {}

    void Write(const QByteArray& Bytes) override
    {
        FFrames += {Bytes, 0};
        TSerialPort::Write(Bytes);
    }

    QByteArray Read(qint64 Wait) override
    {
        const QByteArray Bytes = TSerialPort::Read(Wait);
        FFrames.last().ReplySize += Bytes.size();
        return Bytes;
    }

private:
    QList<TFrame>& FFrames;
};

bool PrintReceipt(TFiscalPrinter& Printer)
{
    TReceiptNumbers Numbers;
    TPaidTotal Paid;
    bool Done = !!Printer.OpenFiscalReceipt({.OperatorName = "Оператор"}, Numbers);
    for (int Line = 0; Line < 20 && Done; ++Line)
        Done =
            !!Printer.RegisterSale({.Text1 = "Аспирин Протект 100 мг", .Price = Currency(2), .Quantity = 3});
    return Done && Printer.CalculateTotal({}, Paid) && Printer.CloseFiscalReceipt(Numbers);
}

void ExchangeFrames(const QList<TFrame>& Frames)
{
    for (const TFrame& Frame : Frames) {
        GetFDComPort().Write(Frame.Request);
        for (qsizetype Left = Frame.ReplySize; Left > 0;)
            Left -= GetFDComPort().Read(1000).size();
    }
}

// Prints a receipt of 20 lines. of_bare compares the time with a bare exchange of the same bytes, and of_wire
// with the time that these bytes need at the set speed.
void Receipt(benchmark::State& State, const char* Family, TFiscalDeviceType Type)
{
    TPseudoTerminal Terminal;
    Terminal.BaudRate = static_cast<int>(State.range(0));
    const auto Device = MakeSimulatedDevice(Family);
    std::thread Server([&] { Terminal.Serve(*Device); });
    FDComSettings() = {.BaudRate = Terminal.BaudRate, .ComPort = Terminal.Path(), .DeviceType = Type};
    QList<TFrame> Frames;
    FDComPortMaker() = [&](const QString& Name, int BaudRate) {
        return std::make_unique<TNotingPort>(Name, BaudRate, Frames);
    };
    KeepFDComPortOpen(true);
    TClock::duration Driven{};
    TClock::duration Bare{};
    std::chrono::nanoseconds OnWire{};
    for (auto _ : State) {
        Frames.clear();
        const auto WireBefore = Terminal.WireTime();
        const auto Start = TClock::now();
        if (!PrintReceipt(FiscalPrinter(Type)))
            State.SkipWithError("the receipt failed");
        const auto Printed = TClock::now();
        State.SetIterationTime(std::chrono::duration<double>(Printed - Start).count());
        OnWire += Terminal.WireTime() - WireBefore;
        Driven += Printed - Start;
        ExchangeFrames(QList<TFrame>(Frames));
        Bare += TClock::now() - Printed;
    }
    KeepFDComPortOpen(false);
    ReleaseFDComPort();
    Terminal.Stop();
    Server.join();
    State.counters["of_bare"] = std::chrono::duration<double>(Driven) / std::chrono::duration<double>(Bare);
    State.counters["of_wire"] = std::chrono::duration<double>(Driven) / std::chrono::duration<double>(OnWire);
}

void Speeds(benchmark::internal::Benchmark* Benchmark)
{
    Benchmark->Arg(115200)->Arg(9600)->UseManualTime()->Unit(benchmark::kMillisecond);
}

} // namespace

BENCHMARK_CAPTURE(Receipt, datecs, "datecs", dtDatecs)->Apply(Speeds);
BENCHMARK_CAPTURE(Receipt, tremol, "tremol", dtTremol)->Apply(Speeds);
BENCHMARK_CAPTURE(Receipt, datecs_x, "datecs-x", dtDatecsX)->Apply(Speeds);
