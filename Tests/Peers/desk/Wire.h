#pragma once

#include "Platform/serial/SerialPort.h"
#include "Src/fiscal/devices/FiscalPrinter.h"
#include "Src/fiscal/wire/FiscalDevicePort.h"
#include "Tests/Peers/fiscal/SimulatedDevice.h"

#include <deque>

// A wire to a simulated device on a clock of its own: waiting takes no time, but is counted, and so is the
// way of each byte at the set speed. Replies can be spoilt on the way.
class TWire {
public:
    TWire(const QString& Family, TFiscalDeviceType Type);
    ~TWire();

    std::unique_ptr<TSimulatedDevice> Device;
    TFiscalPrinter& Printer;

    qint64 Now() const { return static_cast<qint64>(Time); }
    double Time = 0;     // milliseconds
    double WireTime = 0; // what the bytes alone needed
    QList<QByteArray> Sent;

    // Does the device get these bytes? All of them when nobody says.
    std::function<bool(const QByteArray& Bytes)> Passes;
    // What arrives instead of the device's reply.
    std::function<QByteArray(QByteArray Reply)> Spoil;
    // Lets bytes arrive so many milliseconds after the request.
    void Deliver(const QByteArray& Bytes, double After = 0);

    // Opens a receipt, sells two things, pays and closes.
    TFiscalResult PrintReceipt(const TReceiptOpening& Opening,
                               const TFiscalDeviceStornoSettings* Storno = nullptr);

private:
    class TPort;
    struct TArrival {
        double Time;
        char Byte;
    };
    std::deque<TArrival> FArrivals;
    const TFDComPortMaker FRealPort = FDComPortMaker();
};
