#include "Src/core/ChangeDatabase.h"

#include "Platform/db/DatabaseError.h"
#include "Platform/db/Routines.h"
#include "Src/core/DataModule.h"

#include <QCoreApplication>
#include <QThread>

#include <algorithm>

int LockPauseMs = 500;

namespace {

constexpr int Tries = 30;

// A lock is taken and released in a transaction of its own, so that it never commits half of somebody's work.
bool TryLock(TLock Lock)
{
    TTransaction Own(DM->MainDatabase);
    const bool Taken =
        CallProcedure(Own, "SP_LOCK_RESOURCE", {{"ARESOURCE_ID", Lock}})["ALOCK_SUCCESS"] == "T";
    Own.Commit();
    return Taken;
}

void Unlock(TLock Lock)
{
    TTransaction Own(DM->MainDatabase);
    CallProcedure(Own, "SP_UNLOCK_RESOURCE", {{"ARESOURCE_ID", Lock}});
    Own.Commit();
}

void TakeLock(TLock Lock)
{
    for (int Try = 1; !TryLock(Lock); ++Try) {
        if (Try == Tries)
            throw ELocked(QString("Друга работна станция (%1) извършва същата операция.\r\n"
                                  "Нищо не е записано. Опитайте отново след малко.")
                              .arg(LockHolder(Lock)));
        QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
        QThread::msleep(LockPauseMs);
    }
}

// The locks of the running unit of work, given back in reverse order.
class THeldLocks {
public:
    ~THeldLocks()
    {
        for (auto Lock = FLocks.rbegin(); Lock != FLocks.rend(); ++Lock)
            try {
                Unlock(*Lock);
            } catch (const EDatabaseError&) { // the connection is gone, and its locks are free
            }
    }

    void Take(TLock Lock)
    {
        if (std::find(FLocks.begin(), FLocks.end(), Lock) != FLocks.end())
            return;
        TakeLock(Lock);
        FLocks.push_back(Lock);
    }

private:
    std::vector<TLock> FLocks;
};

THeldLocks* Running = nullptr;

} // namespace

void ChangeDatabase(const std::vector<TLock>& Locks, const std::function<void()>& Work)
{
    if (Running) {
        for (TLock Lock : Locks)
            Running->Take(Lock);
        return Work();
    }
    THeldLocks Held;
    const QScopedValueRollback Unit(Running, &Held);
    for (TLock Lock : Locks)
        Held.Take(Lock);
    try {
        Work();
        DM->CommitRetaining();
    } catch (...) {
        try {
            DM->RollbackRetaining();
        } catch (const EDatabaseError&) { // what failed first says more
        }
        throw;
    }
}

QString LockHolder(TLock Lock)
{
    TTransaction Own(DM->MainDatabase); // the long one remembers connections that are gone
    const QVariantList Row =
        FirstRow(Own,
                 "SELECT IS_LOCKED, COALESCE(WORKSTATION, '') FROM LOCKS WHERE ID = :ID AND CONNECTION_ID IN "
                 "(SELECT MON$ATTACHMENT_ID FROM MON$ATTACHMENTS)",
                 {{"ID", Lock}});
    if (Row.value(0) != "T")
        return {};
    return Row[1].toString().isEmpty() ? "на същия компютър" : Row[1].toString();
}

void PostDatabaseEvent(const QString& Name)
{
    TTransaction Own(DM->MainDatabase);
    CallProcedure(Own, "SP_NOTIFY_ALL_OF", {{"AEVENT_NAME", Name}});
    Own.Commit();
}
