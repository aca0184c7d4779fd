#include "Platform/forms/HeldTimers.h"

#include <QCoreApplication>
#include <QTimer>

THeldTimers::THeldTimers()
{
    qApp->installEventFilter(this);
}

THeldTimers::~THeldTimers()
{
    for (auto Due = FDue.cbegin(); Due != FDue.cend(); ++Due)
        if (Due.value())
            QCoreApplication::postEvent(Due.value(), new QTimerEvent(Due.key()));
}

// What widgets time for themselves, a blinking cursor or a delayed layout, goes on.
bool THeldTimers::eventFilter(QObject* Receiver, QEvent* Event)
{
    if (Event->type() != QEvent::Timer ||
        !(qobject_cast<QTimer*>(Receiver) || Receiver->inherits("QSingleShotTimer")))
        return false;
    FDue.insert(static_cast<QTimerEvent*>(Event)->timerId(), Receiver);
    return true;
}
