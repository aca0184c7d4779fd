#include "Tests/Peers/desk/Wire.h"

namespace {

constexpr double ByteTime = 10 * 1000 / 115200.0;

} // namespace

class TWire::TPort : public TSerialPort {
public:
    TPort(TWire& Wire, const QString& Name, int BaudRate) : TSerialPort(Name, BaudRate), FWire(Wire) {}

    void Open() override {}
    void Close() override {}
    bool IsOpen() const override { return true; }
    qint64 Now() const override { return FWire.Now(); }
    void Pause(int Milliseconds) override { FWire.Time += Milliseconds; }

    void Purge() override
    {
        while (!FWire.FArrivals.empty() && FWire.FArrivals.front().Time <= FWire.Time)
            FWire.FArrivals.pop_front();
    }

    void Write(const QByteArray& Bytes) override
    {
        FWire.Sent += Bytes;
        FWire.WireTime += static_cast<double>(Bytes.size()) * ByteTime;
        const double Way = static_cast<double>(Bytes.size()) * ByteTime;
        if (FWire.Passes && !FWire.Passes(Bytes))
            return;
        const QByteArray Reply = FWire.Device->Receive(Bytes);
        FWire.Deliver(FWire.Spoil ? FWire.Spoil(Reply) : Reply, Way);
    }

    QByteArray Read(qint64 Wait) override
    {
        auto& Arrivals = FWire.FArrivals;
        const double End = FWire.Time + static_cast<double>(Wait);
        if (Arrivals.empty() || Arrivals.front().Time > End) {
            FWire.Time = End;
            return {};
        }
        FWire.Time = qMax(FWire.Time, Arrivals.front().Time);
        QByteArray Bytes;
        for (; !Arrivals.empty() && Arrivals.front().Time <= FWire.Time; Arrivals.pop_front())
            Bytes += Arrivals.front().Byte;
        return Bytes;
    }

private:
    TWire& FWire;
};

TWire::TWire(const QString& Family, TFiscalDeviceType Type)
    : Device(MakeSimulatedDevice(Family)), Printer(FiscalPrinter(Type))
{
    FDComSettings() = {};
    FDComSettings().DeviceType = Type;
    FDComSettings().IsKeyPadFiscalDevice = Family == "datecs-keypad";
    FDComPortMaker() = [this](const QString& Name, int BaudRate) {
        return std::make_unique<TPort>(*this, Name, BaudRate);
    };
    // The first exchange of a run takes longer than the
    // others. It is done here, so that tests don't count it.
    QString Clock;
    Printer.ReadDateTime(Clock);
    Sent.clear();
    Time = WireTime = 0;
}

TWire::~TWire()
{
    ReleaseFDComPort();
    FDComPortMaker() = FRealPort;
}

void TWire::Deliver(const QByteArray& Bytes, double After)
{
    double At = FArrivals.empty() ? Time + After : qMax(Time + After, FArrivals.back().Time);
    for (char Byte : Bytes) {
        At += ByteTime;
        WireTime += ByteTime;
        FArrivals.push_back({At, Byte});
    }
}

TFiscalResult TWire::PrintReceipt(const TReceiptOpening& Opening, const TFiscalDeviceStornoSettings* Storno)
{
    TReceiptNumbers Numbers;
    TPaidTotal Paid;
    TFiscalResult Result = Storno ? Printer.OpenStornoReceipt(Opening, 1, *Storno, Numbers)
                                  : Printer.OpenFiscalReceipt(Opening, Numbers);
    if (Result)
        Result = Printer.RegisterSale(
            {.Text1 = "Аспирин", .VatGroup = "2", .Price = Currency(3.5), .Quantity = 2});
    if (Result)
        Result = Printer.RegisterSale({.Text1 = "Бинт", .VatGroup = "Б", .Price = Currency(1.255)});
    if (Result)
        Result = Printer.PrintFiscalText("Бъдете здрави!");
    if (Result)
        Result = Printer.CalculateTotal({.Amount = Currency(10)}, Paid);
    return Result ? Printer.CloseFiscalReceipt(Numbers) : Result;
}
