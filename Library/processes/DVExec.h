#pragma once

#include "Platform/system/Process.h"

#include <functional>

class QEventLoop;
class TDVExecWaitForm;

// Starts another program and, when asked, waits for it while the windows of this one stay alive:
//
//     TDVExec Exec;
//     Exec.ProgName = "gbak";
//     Exec.ProgParams = "-b ...";
//     Exec.Wait = true;
//     Exec.WaitMessage = "Архивиране...";
//     Exec.Execute();
//
// A wait that is cancelled leaves the program running.
class TDVExec {
public:
    enum TShow { Normal, Minimized, Maximized };
    static constexpr quint32 HalfSecond = 4294967295;

    QString ProgName;
    QString ProgParams;
    QString WorkDir; // empty: the current folder
    TShow Show = Normal;
    bool Wait = false;
    bool ShowWaiting = true;
    QString WaitMessage;
    quint32 Timeout = 0; // seconds between two calls of WaitCallback, or HalfSecond
    std::function<void(TDVExec& Sender, bool& CancelWait)> WaitCallback;

    void Execute(); // raises when the program cannot be started

    QString CancelText; // of the button; empty: in English
    bool AllowCancel() const { return FAllowCancel; }
    void SetAllowCancel(bool Allow);
    void CancelWait();

    int Returncode() const { return FProcess.ErrorCode() == 0 ? 0 : 1; }
    int Reasoncode() const { return FProcess.ErrorCode(); }
    QString Message() const { return FProcess.ErrorText(); }
    const TProcess& Process() const { return FProcess; }
    bool StillActive() const { return FProcess.IsRunning(); }

private:
    void WaitForEnd();
    void Pause(int Milliseconds);

    TProcess FProcess;
    TDVExecWaitForm* FWindow = nullptr; // while it waits
    QEventLoop* FPause = nullptr;
    bool FAllowCancel = false;
    bool FCancelled = false;
};
