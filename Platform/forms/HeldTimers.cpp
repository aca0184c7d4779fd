#include "Platform/forms/HeldTimers.h"

#include "Platform/forms/Guard.h"

#include <QCoreApplication>
#include <QThread>
#include <QTimer>

static THeldTimers* InnermostHold = nullptr;

THeldTimers::THeldTimers(TWhere Where)
    : FOuter(std::exchange(InnermostHold, this)), FLoopLevel(Where == InThisLoop ? thread()->loopLevel() : -1)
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
    return InLoop(QThread::currentThread()->loopLevel() + 1);
}

THeldTimers* THeldTimers::InLoop(int Level)
{
    THeldTimers* Hold = InnermostHold;
    while (Hold && Hold->FLoopLevel >= 0 && Hold->FLoopLevel != Level)
        Hold = Hold->FOuter;
    return Hold;
}

// What widgets time for themselves, a blinking cursor or a delayed layout, goes on.
bool THeldTimers::eventFilter(QObject* Receiver, QEvent* Event)
{
    if (Event->type() != QEvent::Timer || InLoop(thread()->loopLevel()) != this ||
        !(qobject_cast<QTimer*>(Receiver) || Receiver->inherits("QSingleShotTimer")))
        return false;
    FDue.insert(static_cast<QTimerEvent*>(Event)->timerId(), Receiver);
    return true;
}

void CallSoon(QObject* Context, const std::function<void()>& Work)
{
    const auto RunOrHold = [=] {
        if (THeldTimers* Hold = THeldTimers::InLoop(QThread::currentThread()->loopLevel()))
            Hold->FCalls.append({Context, Work});
        else
            Guarded(Work);
    };
    QMetaObject::invokeMethod(Context, RunOrHold, Qt::QueuedConnection);
}
