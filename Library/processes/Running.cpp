#include "Library/processes/Running.h"

#include "Library/messages/Patience.h"

#include <QProcess>

int ExecAndWait(const QString& CommandLine, bool Visible, const QString& Folder)
{
    TProcess Process;
    if (!StartProcess(CommandLine, Visible, Process, Folder))
        return -1;
    Process.Wait();
    return Process.ExitCode();
}

bool ExecNoWait(const QString& CommandLine, bool Visible, const QString& Folder)
{
    TProcess Process;
    return StartProcess(CommandLine, Visible, Process, Folder);
}

bool StartProcess(const QString& CommandLine, bool Visible, TProcess& Process, const QString& Folder)
{
    const QStringList Words = QProcess::splitCommand(CommandLine);
    return !Words.isEmpty() &&
           Process.Start(Words[0], Words.mid(1), Visible ? TWindowShow::Normal : TWindowShow::Hidden, Folder);
}

bool WaitForHidden(TProcess& Process, const QString& Message)
{
    TPatience Patience(Message);
    while (!Process.Wait(20) && Patience.Lasts())
        continue;
    const bool HasEnded = !Process.IsRunning();
    Process.Kill();
    return HasEnded;
}
