#pragma once

#include "Tests/Peers/fiscal/SimulatedDevice.h"

// A Tremol device. It tells whether it is ready, acknowledges commands with two error codes, and answers
// queries with data.
class TTremolDevice : public TSimulatedDevice {
public:
    QByteArray Receive(const QByteArray& Bytes) override;

private:
    QByteArray Answer(const QByteArray& Body);
    bool Execute(int Cmd, const QString& Text, char& CommandError);
    bool Open(const QString& Text);
    std::optional<QByteArray> Data(int Cmd) const;

    QByteArray FArrived;
};
