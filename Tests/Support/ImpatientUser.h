#pragma once

#include "Library/messages/WaitForm.h"

#include <QApplication>

// While this object lives, it cancels every wait window that can be cancelled. It also works during a unit of
// work, when timers wait.
struct TImpatientUser : QObject {
    TImpatientUser() { startTimer(10); }

    void timerEvent(QTimerEvent*) override
    {
        if (auto* Wait = qobject_cast<TDVExecWaitForm*>(QApplication::activeModalWidget());
            Wait && Wait->acCancel->isVisible())
            Wait->acCancel->Execute();
    }
};
