#pragma once

#include "Library/messages/WaitForm.h"

#include <QApplication>

// Gives up, as long as he lives, whatever asks him to wait and lets him. No unit of work holds him up, as it
// does timers.
struct TImpatientUser : QObject {
    TImpatientUser() { startTimer(10); }

    void timerEvent(QTimerEvent*) override
    {
        if (auto* Wait = qobject_cast<TDVExecWaitForm*>(QApplication::activeModalWidget());
            Wait && Wait->acCancel->isVisible())
            Wait->acCancel->Execute();
    }
};
