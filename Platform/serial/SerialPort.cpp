#include "Platform/serial/SerialPort.h"

#include "Platform/serial/SerialDevice.h"
#include "Platform/values/Errors.h"

#include <QCoreApplication>
#include <QThread>

#include <algorithm>

namespace {

// The longest time in milliseconds for which the windows stand still.
constexpr int Blink = 15;

} // namespace

TSerialPort::TSerialPort(QString Name, int BaudRate) : FName(std::move(Name)), FBaudRate(BaudRate)
{
    FClock.start();
    FRepainted.start();
}

TSerialPort::~TSerialPort() = default;

void TSerialPort::Open()
{
    if (!FDevice)
        FDevice = std::make_unique<TSerialDevice>(FName, FBaudRate);
}

void TSerialPort::Close()
{
    FDevice.reset();
}

bool TSerialPort::IsOpen() const
{
    return FDevice != nullptr;
}

TSerialDevice& TSerialPort::Device()
{
    Check(IsOpen(), "The serial port is not open");
    return *FDevice;
}

void TSerialPort::Purge()
{
    Device().Purge();
}

void TSerialPort::Write(const QByteArray& Bytes)
{
    const qint64 End = Now() + 1000 + 100 * Bytes.size();
    for (int Sent = 0; Sent < Bytes.size();) {
        const int Count = Device().Write(Bytes.data() + Sent, static_cast<int>(Bytes.size()) - Sent, Blink);
        Sent += Count;
        if (Count == 0 && Now() >= End)
            throw EError(QString("Порт %1 не приема данни. Проверете устройството и кабела.").arg(FName));
        KeepWindowsAlive();
    }
}

QByteArray TSerialPort::Read(qint64 Wait)
{
    char Bytes[1024];
    const qint64 End = Now() + Wait;
    for (;;) {
        const int Count =
            Device().Read(Bytes, sizeof Bytes, static_cast<int>(std::clamp<qint64>(End - Now(), 0, Blink)));
        if (Count > 0 || Now() >= End)
            return QByteArray(Bytes, Count);
        KeepWindowsAlive();
    }
}

qint64 TSerialPort::Now() const
{
    return FClock.elapsed();
}

void TSerialPort::Pause(int Milliseconds)
{
    for (const qint64 End = Now() + Milliseconds; Now() < End;) {
        QThread::msleep(static_cast<unsigned long>(std::clamp<qint64>(End - Now(), 0, Blink)));
        KeepWindowsAlive();
    }
}

int TSerialPort::WireTime(qint64 Bytes) const
{
    return static_cast<int>(Bytes * 10 * 1000 / qMax(FBaudRate, 1)) + 1;
}

void TSerialPort::KeepWindowsAlive()
{
    if (FRepainted.elapsed() < Blink || !qApp || QThread::currentThread() != qApp->thread())
        return;
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents | QEventLoop::ExcludeSocketNotifiers,
                                    Blink);
    FRepainted.restart();
}
