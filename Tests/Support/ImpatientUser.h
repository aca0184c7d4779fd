#pragma once

#include "Library/messages/WaitForm.h"

#include <QApplication>
#include <QTimer>

// Gives up, as long as he lives, whatever asks him to wait.
struct TImpatientUser {
    TImpatientUser()
    {
        QObject::connect(&Look, &QTimer::timeout, [] {
            if (auto* Wait = qobject_cast<TDVExecWaitForm*>(QApplication::activeModalWidget()))
                Wait->acCancel->Execute();
        });
        Look.start(10);
    }

    QTimer Look;
};
