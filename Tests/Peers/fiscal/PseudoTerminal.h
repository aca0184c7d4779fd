#pragma once

#include "Tests/Peers/fiscal/SimulatedDevice.h"

#include <atomic>
#include <chrono>
#include <functional>

// Puts a simulated device behind a pseudo-terminal, which programs open like a serial port.
class TPseudoTerminal {
public:
    TPseudoTerminal();
    ~TPseudoTerminal();
    Q_DISABLE_COPY_MOVE(TPseudoTerminal)

    const QString& Path() const { return FPath; }

    // The speed at which bytes travel; 0: they take no time.
    int BaudRate = 0;

    // How long the device says after each command that it is busy.
    std::chrono::milliseconds PrintingTime{};
    std::function<void()> BeforeAnswer = [] {};

    // Changes the device's answer on its way.
    std::function<QByteArray(QByteArray Answer)> Spoil;

    // How long all bytes so far would have needed on the wire.
    std::chrono::nanoseconds WireTime() const { return FWireTime.load(); }

    // Lets the device answer until another thread stops it.
    void Serve(TSimulatedDevice& Device);
    void Stop() { FIsStopped = true; }

private:
    void SpendOnWire(qint64 Bytes);

    int FMaster = -1;
    int FSlave = -1; // kept open, so that the device stays when a program closes the port
    QString FPath;
    std::atomic<bool> FIsStopped = false;
    std::atomic<std::chrono::nanoseconds> FWireTime{};
};
