#include "Platform/system/InstanceLock.h"

#include "Platform/values/Errors.h"

#ifdef Q_OS_WIN

#include <qt_windows.h>

TInstanceLock::TInstanceLock(const QString& Name)
{
    const HANDLE Mutex = CreateMutexW(nullptr, FALSE, qUtf16Printable("Global\\" + Name));
    const DWORD Error = GetLastError();
    if (Mutex && Error != ERROR_ALREADY_EXISTS)
        FHandle = reinterpret_cast<qintptr>(Mutex);
    else if (Mutex)
        CloseHandle(Mutex);
    else if (Error != ERROR_ACCESS_DENIED) // denied: another user's process holds it
        throw EError(qt_error_string(Error));
}

TInstanceLock::~TInstanceLock()
{
    if (IsHeld())
        CloseHandle(reinterpret_cast<HANDLE>(FHandle));
}

#else

#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

// A socket name that begins with a zero byte is in no folder: nobody can delete it, and no file stays behind.
TInstanceLock::TInstanceLock(const QString& Name)
{
    sockaddr_un Address{};
    Address.sun_family = AF_UNIX;
    const QByteArray Path = '\0' + Name.toUtf8().left(sizeof Address.sun_path - 1);
    std::copy(Path.begin(), Path.end(), Address.sun_path);
    const auto Length = static_cast<socklen_t>(offsetof(sockaddr_un, sun_path) + Path.size());

    const int Socket = socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
    if (Socket >= 0 && bind(Socket, reinterpret_cast<const sockaddr*>(&Address), Length) == 0) {
        FHandle = Socket;
        return;
    }
    const int Error = errno;
    if (Socket >= 0)
        close(Socket);
    if (Error != EADDRINUSE)
        throw EError(qt_error_string(Error));
}

TInstanceLock::~TInstanceLock()
{
    if (IsHeld())
        close(static_cast<int>(FHandle));
}

#endif
