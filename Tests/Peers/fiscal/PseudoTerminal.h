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

    // Bytes take as long as on a wire of this speed; 0: no time at all.
    int BaudRate = 0;

    // For so long the device tells after each command that it is busy.
    std::chrono::milliseconds PrintingTime{};
    std::function<void()> BeforeAnswer = [] {};

    // What goes out instead of the device's answer.
    std::function<QByteArray(QByteArray Answer)> Spoil;

    // How long all bytes so far would have been on the wire.
    std::chrono::nanoseconds WireTime() const { return FWireTime.load(); }

    // Lets the device answer until somebody stops it, from another thread.
    void Serve(TSimulatedDevice& Device);
    void Stop() { FIsStopped = true; }

private:
    void SpendOnWire(qint64 Bytes);

    int FMaster = -1;
    int FSlave = -1; // kept open, so that the device outlives the programs that come and go
    QString FPath;
    std::atomic<bool> FIsStopped = false;
    std::atomic<std::chrono::nanoseconds> FWireTime{};
};
