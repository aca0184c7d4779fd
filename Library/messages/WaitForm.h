#pragma once

#include "Library/messages/BusyForm.h"

#include <QElapsedTimer>
#include <QProgressBar>

// The wait window: a message, a progress bar and a Cancel button where they are wanted.
//
//     TDVExecWaitForm Wait("Обработване на стоките...");
//     Wait.SetAllowCancel(true);
//     Wait.Show();
//     for (int At = 0; At < Count && !Wait.Cancelled(); ++At) {
//         Wait.SetProgress(At, Count);
//         ...
//     }
class TDVExecWaitForm : public TBusyForm {
    Q_OBJECT

public:
    explicit TDVExecWaitForm(const QString& Message = {});
    ~TDVExecWaitForm() override; // hides first: its button may still be pressed

    CONTROL(QProgressBar, pbProgress);
    ACTION(acCancel, "&Cancel waiting", "Esc");

    std::function<void()> OnCancel;
    bool Cancelled() const { return FCancelled; }

    void SetAllowCancel(bool Allow);
    void SetShowProgress(bool Show);
    void SetProgress(qint64 Done, qint64 Total = 100); // shows the bar

private:
    void acCancelExecute();

    bool FCancelled = false;
    QElapsedTimer FRefreshed;
};
