#include "Platform/forms/Application.h"

#include "Platform/forms/Guard.h"

#include <QThread>

bool TApplication::notify(QObject* Target, QEvent* Event)
{
    if (QThread::currentThread() != thread())
        return QApplication::notify(Target, Event);
    bool Used = false;
    Guarded([&] { Used = QApplication::notify(Target, Event); });
    return Used;
}
