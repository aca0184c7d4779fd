#pragma once

#include "Tests/Peers/fiscal/FramedDevice.h"

// A device of the Datecs X series. Every field of a command
// ends with a tab, and the number of fields must be right.
class TDatecsXDevice : public TFramedDevice {
public:
    TDatecsXDevice() : TFramedDevice(4, 8) {}

protected:
    QString Execute(int Cmd, const QString& Text) override;
    QString RefusalData() const override { return "-111000\t"; }

private:
    QString Open(bool IsStorno, QStringList Fields);
};
