#include "Library/processes/DVExec.h"

#include "Platform/values/Errors.h"
#include "Platform/values/Format.h"

#include <QEventLoop>
#include <QProcess>
#include <QScopeGuard>
#include <QTimer>

std::function<std::unique_ptr<TExecWaitWindow>(TDVExec& Exec)> CreateExecWaitWindow;

void TDVExec::Execute()
{
    constexpr TWindowShow Modes[] = {TWindowShow::Normal, TWindowShow::Minimized, TWindowShow::Maximized};
    FCancelled = false;
    const QString Program = QString(ProgName).remove('"');
    if (!FProcess.Start(Program, QProcess::splitCommand(ProgParams), Modes[Show], WorkDir))
        throw EError(Format("System error: %s Returncode: %d Reasoncode: %d",
                            {Message(), Returncode(), Reasoncode()}));
    if (Wait)
        WaitForEnd();
}

void TDVExec::WaitForEnd()
{
    constexpr int Shortest = 10; // without a time to wait the processor would do nothing else
    const int Interval = Timeout == HalfSecond ? 500 : static_cast<int>(std::min(Timeout, 1'000'000U) * 1000);
    const auto CloseWindow = qScopeGuard([this] { FWindow.reset(); });
    if (ShowWaiting && CreateExecWaitWindow) {
        FWindow = CreateExecWaitWindow(*this);
        FWindow->SetMessage(WaitMessage.isEmpty() ? "Waiting for the application to terminate..."
                                                  : WaitMessage);
        FWindow->SetAllowCancel(FAllowCancel);
        FWindow->Show();
    }
    while (!FCancelled) {
        Pause(std::max(Interval, Shortest));
        if (!StillActive())
            return;
        if (!FCancelled && WaitCallback)
            WaitCallback(*this, FCancelled);
    }
}

void TDVExec::Pause(int Milliseconds)
{
    QEventLoop Loop;
    QObject::connect(&FProcess, &TProcess::Finished, &Loop, &QEventLoop::quit);
    QTimer::singleShot(Milliseconds, &Loop, &QEventLoop::quit);
    FPause = &Loop;
    if (StillActive())
        Loop.exec();
    FPause = nullptr;
}

void TDVExec::SetAllowCancel(bool Allow)
{
    FAllowCancel = Allow;
    if (FWindow)
        FWindow->SetAllowCancel(Allow);
}

void TDVExec::CancelWait()
{
    FCancelled = true;
    if (FPause)
        FPause->quit();
}
