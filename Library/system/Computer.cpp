#include "Library/system/Computer.h"

#include "Platform/system/SystemInfo.h"
#include "Platform/values/Format.h"

#include <QSysInfo>
#include <QVersionNumber>

#include <cmath>

QString GetComputerNameText()
{
    return QSysInfo::machineHostName().left(15);
}
QString GetWindowsUserName()
{
    return SystemUserName();
}

void TOSVersion::Load()
{
    const QVersionNumber Version = QVersionNumber::fromString(QSysInfo::kernelVersion());
    MajorVersion = Version.majorVersion();
    MinorVersion = Version.minorVersion();
    Build = Version.microVersion();
    PlatformId = QSysInfo::kernelType() == "winnt" ? 2 : 0;
}

const TOSVersion& OSVersion()
{
    static const TOSVersion Version = [] {
        TOSVersion Loaded;
        Loaded.Load();
        return Loaded;
    }();
    return Version;
}

void InitOSInfoDescription(TOSInfoDescription& Info)
{
    Info = {};
}

void FillOSInfoDescription(TOSInfoDescription& Info)
{
    InitOSInfoDescription(Info);
    const TOSVersion& Version = OSVersion();
    Info.OSName = QSysInfo::prettyProductName();
    Info.EditionText = SystemEdition();
    Info.OSKind = static_cast<uchar>(QVersionNumber::fromString(QSysInfo::productVersion()).majorVersion());
    Info.IsWinNT = Version.IsNT();
    Info.IsServer = Info.OSName.contains("Server") || Info.EditionText.contains("Server");
    Info.IsWow64 = Info.IsWinNT && QSysInfo::buildCpuArchitecture() == "i386" &&
                   QSysInfo::currentCpuArchitecture() != "i386";
    Info.MajorVersion = Version.MajorVersion;
    Info.MinorVersion = Version.MinorVersion;
    Info.BuildNumber = Version.Build;
    Info.VersionText = Format("%d.%d.%d", {Version.MajorVersion, Version.MinorVersion, Version.Build});
    Info.ServicePackText = Version.CSDVersion;
    Info.ProductType = Info.IsServer ? 3 : 1;
}

qint64 TotalPhysicalMemory(int Unit)
{
    return std::llround(static_cast<double>(PhysicalMemory()) / std::pow(1024.0, Unit));
}

QString TotalPhysicalMemoryText(int Unit)
{
    const char* Units[] = {"Bytes", "KB", "MB", "GB"};
    return Format("%d %s", {TotalPhysicalMemory(Unit), Units[Unit]});
}
