#include "Platform/system/RunningPrograms.h"

#include <QDir>

#ifdef Q_OS_WIN

#include <qt_windows.h>

#include <tlhelp32.h>

static QList<qint64> ProcessesCalled(const QString& FileName)
{
    QList<qint64> Found;
    const HANDLE Snapshot = CreateToolhelp32Snapshot(TH32CS_SNAPPROCESS, 0);
    PROCESSENTRY32W Entry{};
    Entry.dwSize = sizeof Entry;
    for (BOOL More = Process32FirstW(Snapshot, &Entry); More; More = Process32NextW(Snapshot, &Entry))
        if (QString::fromWCharArray(Entry.szExeFile).compare(FileName, Qt::CaseInsensitive) == 0)
            Found += Entry.th32ProcessID;
    CloseHandle(Snapshot);
    return Found;
}

static bool EndProcess(qint64 ID)
{
    const HANDLE Process = OpenProcess(PROCESS_TERMINATE, FALSE, static_cast<DWORD>(ID));
    const bool Ended = Process && TerminateProcess(Process, 0);
    if (Process)
        CloseHandle(Process);
    return Ended;
}

#else

#include <signal.h>

static QList<qint64> ProcessesCalled(const QString& FileName)
{
    QList<qint64> Found;
    for (const QString& ID : QDir("/proc").entryList({"[1-9]*"}, QDir::Dirs))
        if (const QString Program = QFile::symLinkTarget("/proc/" + ID + "/exe");
            !Program.isEmpty() && QFileInfo(Program).fileName().compare(FileName, Qt::CaseInsensitive) == 0)
            Found += ID.toLongLong();
    return Found;
}

static bool EndProcess(qint64 ID)
{
    return kill(static_cast<pid_t>(ID), SIGKILL) == 0;
}

#endif

bool IsProcessRunning(const QString& FileName)
{
    return !ProcessesCalled(FileName.trimmed()).isEmpty();
}

bool TerminateProcessByName(const QString& FileName)
{
    const QList<qint64> Processes = ProcessesCalled(FileName.trimmed());
    return !Processes.isEmpty() && std::ranges::count_if(Processes, EndProcess) == Processes.size();
}
