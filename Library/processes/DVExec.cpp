#include "Library/processes/DVExec.h"

#include "Library/messages/WaitForm.h"
#include "Platform/values/Errors.h"
#include "Platform/values/Format.h"

#include <QEventLoop>
#include <QProcess>
#include <QScopedValueRollback>
#include <QTimer>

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
    TDVExecWaitForm Window(WaitMessage.isEmpty() ? "Waiting for the application to terminate..."
                                                 : WaitMessage);
    const QScopedValueRollback Waiting(FWindow, &Window);
    if (!CancelText.isEmpty())
        Window.acCancel->setText(CancelText);
    Window.SetAllowCancel(FAllowCancel);
    Window.OnCancel = [this] { CancelWait(); };
    if (ShowWaiting)
        Window.Show();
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
