#include "Library/processes/Running.h"

#include "Library/messages/WaitForm.h"

#include <QCoreApplication>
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
    TDVExecWaitForm Wait(Message);
    Wait.acCancel->setText("&Прекъсни");
    Wait.SetAllowCancel(true);
    Wait.Show();
    while (!Process.Wait(20) && !Wait.Cancelled())
        QCoreApplication::processEvents();
    const bool HasEnded = !Process.IsRunning();
    Process.Kill();
    return HasEnded;
}
