#pragma once

#include "Platform/serial/SerialPort.h"
#include "Src/fiscal/devices/FiscalPrinter.h"
#include "Src/fiscal/wire/FiscalDevicePort.h"
#include "Tests/Peers/fiscal/SimulatedDevice.h"

#include <deque>

// A wire to a simulated device, with a clock of its own. Waiting takes no real time, but the clock counts it,
// and also the time that the bytes need at the set speed. Replies can be damaged on the way.
class TWire {
public:
    TWire(const QString& Family, TFiscalDeviceType Type);
    ~TWire();

    std::unique_ptr<TSimulatedDevice> Device;
    TFiscalPrinter& Printer;

    qint64 Now() const { return static_cast<qint64>(Time); }
    double Time = 0;     // in milliseconds
    double WireTime = 0; // the part of it that the bytes needed
    QList<QByteArray> Sent;

    // Whether the device gets these bytes. It gets all when this isn't set.
    std::function<bool(const QByteArray& Bytes)> Passes;
    // Changes the device's reply on its way.
    std::function<QByteArray(QByteArray Reply)> Spoil;
    // Lets bytes arrive so many milliseconds after the request.
    void Deliver(const QByteArray& Bytes, double After = 0);

    // Prints a receipt with two articles.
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
