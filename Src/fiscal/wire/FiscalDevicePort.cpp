#include "Src/fiscal/wire/FiscalDevicePort.h"

#include "Platform/values/Errors.h"
#include "Src/fiscal/FiscalDeviceSettings.h"

#include <QScopeGuard>

namespace {

std::unique_ptr<TSerialPort> ComPort;
bool IsKeptOpen = false;
bool IsInUse = false;

} // namespace

TFDComPortMaker& FDComPortMaker()
{
    static TFDComPortMaker Maker = [](const QString& Name, int BaudRate) {
        return std::make_unique<TSerialPort>(Name, BaudRate);
    };
    return Maker;
}

TSerialPort& GetFDComPort()
{
    if (!ComPort)
        ComPort = FDComPortMaker()(FDComSettings().ComPort, FDComSettings().BaudRate);
    return *ComPort;
}

void ReleaseFDComPort()
{
    ComPort.reset();
}

void KeepFDComPortOpen(bool Keep)
{
    IsKeptOpen = Keep;
}

QString UseFDComPort(const std::function<void(TSerialPort&)>& Exchange)
{
    if (IsInUse)
        return "Фискалното устройство изпълнява друга операция. Опитайте отново след нея.";
    IsInUse = true;
    bool IsSound = false;
    const auto Finish = qScopeGuard([&] {
        IsInUse = false;
        if (!IsSound || !IsKeptOpen)
            ReleaseFDComPort();
    });
    try {
        GetFDComPort().Open();
    } catch (const EError& Error) {
        return QString(NoConnectionText) + "\r\n" + Error.Message();
    }
    try {
        Exchange(GetFDComPort());
        IsSound = true;
        return {};
    } catch (const EError& Error) {
        return Error.Message();
    }
}
