#include <QtGlobal>
#ifdef Q_OS_LINUX

#include "Platform/serial/SerialDevice.h"
#include "Platform/values/Errors.h"

#include <QFile>

#include <asm/termbits.h>
#include <cerrno>
#include <fcntl.h>
#include <poll.h>
#include <sys/file.h>
#include <sys/ioctl.h>
#include <unistd.h>

namespace {

QString FileOfPort(const QString& Name)
{
    if (!Name.startsWith("COM"))
        return Name;
    const QString Named = qEnvironmentVariable(Name.toLatin1());
    return Named.isEmpty() ? QString("/dev/ttyS%1").arg(Name.mid(3).toInt() - 1) : Named;
}

// Raw bytes both ways. This form of the settings takes any speed, not only the customary ones.
bool Configure(int File, int BaudRate)
{
    termios2 Settings{};
    Settings.c_cflag = CS8 | CREAD | CLOCAL | BOTHER;
    Settings.c_ispeed = Settings.c_ospeed = static_cast<speed_t>(BaudRate);
    return ioctl(File, TCSETS2, &Settings) == 0;
}

[[noreturn]] void Fail()
{
    throw EError("Връзката със серийния порт прекъсна. Проверете кабела.");
}

int Through(qintptr Handle, short Way, int Wait, auto Transfer)
{
    pollfd Ready{static_cast<int>(Handle), Way, 0};
    if (poll(&Ready, 1, Wait) <= 0)
        return 0;
    const ssize_t Count = Transfer();
    if (Count < 0 && errno != EAGAIN && errno != EINTR)
        Fail();
    if (Count <= 0 && (Ready.revents & (POLLERR | POLLHUP | POLLNVAL)) != 0)
        Fail();
    return static_cast<int>(qMax<ssize_t>(Count, 0));
}

} // namespace

TSerialDevice::TSerialDevice(const QString& Name, int BaudRate)
{
    const int File =
        open(QFile::encodeName(FileOfPort(Name)).constData(), O_RDWR | O_NOCTTY | O_NONBLOCK | O_CLOEXEC);
    if (File < 0)
        throw EError(QString("Серийният порт %1 не може да бъде отворен.").arg(Name));
    const bool IsFree = flock(File, LOCK_EX | LOCK_NB) == 0;
    if (!IsFree || !Configure(File, BaudRate)) {
        close(File);
        throw EError(QString(IsFree ? "Серийният порт %1 не приема тази скорост."
                                    : "Серийният порт %1 е зает от друга програма.")
                         .arg(Name));
    }
    FHandle = File;
}

TSerialDevice::~TSerialDevice()
{
    close(static_cast<int>(FHandle));
}

void TSerialDevice::Purge()
{
    ioctl(static_cast<int>(FHandle), TCFLSH, TCIOFLUSH);
}

int TSerialDevice::Read(char* Bytes, int Size, int Wait)
{
    return Through(FHandle, POLLIN, Wait, [&] { return read(static_cast<int>(FHandle), Bytes, Size); });
}

int TSerialDevice::Write(const char* Bytes, int Size, int Wait)
{
    return Through(FHandle, POLLOUT, Wait, [&] { return write(static_cast<int>(FHandle), Bytes, Size); });
}

#endif
