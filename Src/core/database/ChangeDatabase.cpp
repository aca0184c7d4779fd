#include "Src/core/database/ChangeDatabase.h"

#include "Platform/db/DatabaseError.h"
#include "Platform/db/Routines.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"

#include <QCoreApplication>
#include <QScopedValueRollback>
#include <QScopeGuard>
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

std::vector<TLock> Held; // by this program, in the order they were taken
int Level = 0;           // of the unit whose work runs; others may be inside it

// Windows repaint and timers run between the tries, but not in the middle of somebody's work: what they write
// would become part of it.
void TakeLock(TLock Lock)
{
    for (int Try = 1; !TryLock(Lock); ++Try) {
        if (Try == Tries)
            throw ELocked(QString("Друга работна станция (%1) извършва същата операция.\r\n"
                                  "Нищо не е записано. Опитайте отново след малко.")
                              .arg(LockHolder(Lock)));
        if (Level == 0)
            QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
        QThread::msleep(LockPauseMs);
    }
    Held.push_back(Lock);
}

void TakeLocks(const std::vector<TLock>& Locks)
{
    for (TLock Lock : Locks)
        if (std::find(Held.begin(), Held.end(), Lock) == Held.end())
            TakeLock(Lock);
}

// In reverse order, down to those that the program held before.
void ReleaseLocks(size_t Before)
{
    for (; Held.size() > Before; Held.pop_back())
        try {
            Unlock(Held.back());
        } catch (const EDatabaseError&) { // the connection is gone, and its locks are free
        }
}

// Undoes what the work has done when it fails; what failed first says more than a failure to do so.
void DoOrUndo(const std::function<void()>& Work, const std::function<void()>& Undo)
{
    try {
        Work();
    } catch (...) {
        try {
            Undo();
        } catch (const EDatabaseError&) {
        }
        throw;
    }
}

void WorkInsideAnother(const std::function<void()>& Work)
{
    const QString Point = QString("SAVEPOINT INNER_%1").arg(Level);
    ExecSQL(Point);
    DoOrUndo(Work, [&] { ExecSQL("ROLLBACK TO " + Point); });
}

} // namespace

void ChangeDatabase(const std::vector<TLock>& Locks, const std::function<void()>& Work)
{
    if (Level > 0) {
        TakeLocks(Locks);
        const QScopedValueRollback Inside(Level, Level + 1);
        return WorkInsideAnother(Work);
    }
    const auto Release = qScopeGuard([Before = Held.size()] { ReleaseLocks(Before); });
    TakeLocks(Locks);
    const QScopedValueRollback Working(Level, 1);
    DoOrUndo(
        [&] {
            Work();
            DM->CommitRetaining();
        },
        [] { DM->RollbackRetaining(); });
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
    ChangeDatabase({}, [&] { ExecStoredProc("SP_NOTIFY_ALL_OF", {{"AEVENT_NAME", Name}}); });
}
