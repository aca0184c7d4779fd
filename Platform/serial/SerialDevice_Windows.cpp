#include <QtGlobal>
#ifdef Q_OS_WIN

#include "Platform/serial/SerialDevice.h"
#include "Platform/values/Errors.h"

#include <qt_windows.h>

namespace {

bool Configure(HANDLE Port, int BaudRate)
{
    DCB Settings{};
    Settings.DCBlength = sizeof Settings;
    Settings.BaudRate = static_cast<DWORD>(BaudRate);
    Settings.ByteSize = 8;
    Settings.Parity = NOPARITY;
    Settings.StopBits = ONESTOPBIT;
    Settings.fBinary = TRUE;
    Settings.fDtrControl = DTR_CONTROL_ENABLE;
    Settings.fRtsControl = RTS_CONTROL_ENABLE;
    return SetCommState(Port, &Settings) != 0;
}

// A read returns at once with what is there, else after so many milliseconds; a write ends after that time.
void SetWait(HANDLE Port, int Wait)
{
    COMMTIMEOUTS Times{};
    Times.ReadIntervalTimeout = MAXDWORD;
    Times.ReadTotalTimeoutMultiplier = Wait > 0 ? MAXDWORD : 0;
    Times.ReadTotalTimeoutConstant = static_cast<DWORD>(Wait);
    Times.WriteTotalTimeoutConstant = static_cast<DWORD>(qMax(Wait, 1));
    SetCommTimeouts(Port, &Times);
}

HANDLE Port(qintptr Handle)
{
    return reinterpret_cast<HANDLE>(Handle);
}

void CheckPort(BOOL Done)
{
    if (!Done)
        throw EError("Връзката със серийния порт прекъсна. Проверете кабела.");
}

} // namespace

TSerialDevice::TSerialDevice(const QString& Name, int BaudRate)
{
    const std::wstring Path = (R"(\\.\)" + Name).toStdWString();
    const HANDLE Opened =
        CreateFileW(Path.c_str(), GENERIC_READ | GENERIC_WRITE, 0, nullptr, OPEN_EXISTING, 0, nullptr);
    if (Opened == INVALID_HANDLE_VALUE)
        throw EError(QString(GetLastError() == ERROR_ACCESS_DENIED
                                 ? "Серийният порт %1 е зает от друга програма."
                                 : "Серийният порт %1 не може да бъде отворен.")
                         .arg(Name));
    if (!Configure(Opened, BaudRate)) {
        CloseHandle(Opened);
        throw EError(QString("Серийният порт %1 не приема тази скорост.").arg(Name));
    }
    FHandle = reinterpret_cast<qintptr>(Opened);
}

TSerialDevice::~TSerialDevice()
{
    CloseHandle(Port(FHandle));
}

void TSerialDevice::Purge()
{
    PurgeComm(Port(FHandle), PURGE_RXCLEAR | PURGE_TXCLEAR);
}

int TSerialDevice::Read(char* Bytes, int Size, int Wait)
{
    SetWait(Port(FHandle), Wait);
    DWORD Count = 0;
    CheckPort(ReadFile(Port(FHandle), Bytes, static_cast<DWORD>(Size), &Count, nullptr));
    return static_cast<int>(Count);
}

int TSerialDevice::Write(const char* Bytes, int Size, int Wait)
{
    SetWait(Port(FHandle), Wait);
    DWORD Count = 0;
    CheckPort(WriteFile(Port(FHandle), Bytes, static_cast<DWORD>(Size), &Count, nullptr));
    return static_cast<int>(Count);
}

#endif
