#include "Platform/forms/HeldTimers.h"

#include "Platform/forms/Guard.h"

#include <QCoreApplication>
#include <QTimer>

static THeldTimers* InnermostHold = nullptr;

THeldTimers::THeldTimers() : FOuter(std::exchange(InnermostHold, this))
{
    qApp->installEventFilter(this);
}

THeldTimers::~THeldTimers()
{
    InnermostHold = FOuter;
    for (const auto& [Context, Work] : std::as_const(FCalls))
        if (Context)
            CallSoon(Context, Work);
    for (auto Due = FDue.cbegin(); Due != FDue.cend(); ++Due)
        if (Due.value())
            QCoreApplication::postEvent(Due.value(), new QTimerEvent(Due.key()));
}

bool THeldTimers::AreAnyHeld()
{
    return InnermostHold != nullptr;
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

void CallSoon(QObject* Context, const std::function<void()>& Work)
{
    const auto RunOrHold = [=] {
        if (InnermostHold)
            InnermostHold->FCalls.append({Context, Work});
        else
            Guarded(Work);
    };
    QMetaObject::invokeMethod(Context, RunOrHold, Qt::QueuedConnection);
}
