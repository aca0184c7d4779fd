#include "Platform/system/SystemInfo.h"

#ifdef Q_OS_WIN

#include <QSettings>

#include <qt_windows.h>

quint64 PhysicalMemory()
{
    MEMORYSTATUSEX Memory{};
    Memory.dwLength = sizeof Memory;
    GlobalMemoryStatusEx(&Memory);
    return Memory.ullTotalPhys;
}

QString SystemUserName()
{
    wchar_t Name[257];
    DWORD Length = 257;
    return GetUserNameW(Name, &Length) ? QString::fromWCharArray(Name) : QString();
}

QString SystemEdition()
{
    const QSettings Version(R"(HKEY_LOCAL_MACHINE\SOFTWARE\Microsoft\Windows NT\CurrentVersion)",
                            QSettings::Registry64Format);
    return Version.value("EditionID").toString();
}

void AllowOthersToFront()
{
    AllowSetForegroundWindow(ASFW_ANY);
}

QString ShellFolder(const QString& Name)
{
    const QSettings Folders(
        R"(HKEY_CURRENT_USER\Software\Microsoft\Windows\CurrentVersion\Explorer\Shell Folders)",
        QSettings::NativeFormat);
    return Folders.value(Name).toString();
}

#else

#include <QStandardPaths>

#include <pwd.h>
#include <unistd.h>

quint64 PhysicalMemory()
{
    return static_cast<quint64>(sysconf(_SC_PHYS_PAGES)) * static_cast<quint64>(sysconf(_SC_PAGESIZE));
}

QString SystemUserName()
{
    const passwd* User = getpwuid(geteuid());
    return User ? QString::fromLocal8Bit(User->pw_name) : QString::number(geteuid());
}

QString SystemEdition()
{
    return {};
}
void AllowOthersToFront() {}

QString ShellFolder(const QString& Name)
{
    const std::pair<const char*, QStandardPaths::StandardLocation> Folders[] = {
        {"Desktop", QStandardPaths::DesktopLocation},
        {"Personal", QStandardPaths::DocumentsLocation},
        {"AppData", QStandardPaths::GenericDataLocation},
        {"Local AppData", QStandardPaths::GenericDataLocation},
        {"Cache", QStandardPaths::GenericCacheLocation},
        {"Fonts", QStandardPaths::FontsLocation},
        {"Programs", QStandardPaths::ApplicationsLocation},
        {"My Music", QStandardPaths::MusicLocation},
        {"My Pictures", QStandardPaths::PicturesLocation},
        {"My Video", QStandardPaths::MoviesLocation},
    };
    for (const auto& [Known, Location] : Folders)
        if (Name.compare(QLatin1String(Known), Qt::CaseInsensitive) == 0)
            return QStandardPaths::writableLocation(Location);
    return {};
}

#endif
