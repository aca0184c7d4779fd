#pragma once

#include "Tests/Peers/fiscal/Till.h"

#include <memory>

// A fiscal device at its serial port: it takes bytes and answers bytes.
class TSimulatedDevice {
public:
    virtual ~TSimulatedDevice() = default;

    virtual QByteArray Receive(const QByteArray& Bytes) = 0;

    TTill Till;
    QString SerialNumber = "DT000001";
    bool IsPaperOut = false;
    bool IsClockSet = true;
    bool IsJournalEnding = false; // Tremol devices don't tell this
    bool IsMemoryFaulty = false;  // nor this
    QString Password;             // of the device's operators; empty: any password will do

protected:
    bool Admits(const QString& Given) const { return Password.isEmpty() || Given == Password; }
};

// Makes a device of "datecs", "datecs-keypad", "eltrade",
// "daisy", "tremol" or "datecs-x"; null for other names.
std::unique_ptr<TSimulatedDevice> MakeSimulatedDevice(const QString& Family);
QStringList SimulatedFamilies();
