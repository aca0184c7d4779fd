#pragma once

#include "Tests/Peers/fiscal/Till.h"

#include <memory>

// A fiscal device as its serial port shows it: bytes in, bytes out.
class TSimulatedDevice {
public:
    virtual ~TSimulatedDevice() = default;

    virtual QByteArray Receive(const QByteArray& Bytes) = 0;

    TTill Till;
    QString SerialNumber = "DT000001";
    bool IsPaperOut = false;
    bool IsClockSet = true;
    bool IsJournalEnding = false; // Tremol devices don't tell
    bool IsMemoryFaulty = false;  // nor this
    QString Password;             // of its operators; empty: any will do

protected:
    bool Admits(const QString& Given) const { return Password.isEmpty() || Given == Password; }
};

// "datecs", "datecs-keypad", "eltrade", "daisy", "tremol" or "datecs-x"; nothing for another name.
std::unique_ptr<TSimulatedDevice> MakeSimulatedDevice(const QString& Family);
QStringList SimulatedFamilies();
