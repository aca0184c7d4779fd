#pragma once

#include <QString>

// What support windows and diagnostics show of the machine that the program runs on.

QString GetComputerNameText(); // at most 15 characters, as workstations are registered
QString GetWindowsUserName();

struct TOSVersion {
    int MajorVersion = 0, MinorVersion = 0, Build = 0;
    int PlatformId = 0; // 2 for Windows
    QString CSDVersion; // the service pack

    void Load();
    bool IsNT() const { return PlatformId == 2; }
};

const TOSVersion& OSVersion();

struct TOSInfoDescription {
    bool IsWin9x = false;
    bool IsWinNT = false;
    bool IsServer = false;
    bool IsMediaCenter = false;
    bool IsTabletPC = false;
    bool IsWow64 = false; // a 32-bit program on a 64-bit system
    uchar OSKind = 0;     // the number in the name of the release: 10, 11
    QString OSName;
    int MajorVersion = 0, MinorVersion = 0, BuildNumber = 0;
    QString VersionText = "0.0.0";
    QString ServicePackText;
    int ServicePackMajor = 0, ServicePackMinor = 0;
    uchar ProductType = 1; // 3 for a server
    QString EditionText;
};

void InitOSInfoDescription(TOSInfoDescription& Info);
void FillOSInfoDescription(TOSInfoDescription& Info);

// The installed memory in bytes (Unit 0), kilobytes, megabytes
// or gigabytes (3); as text with the unit behind it.
qint64 TotalPhysicalMemory(int Unit);
QString TotalPhysicalMemoryText(int Unit);
