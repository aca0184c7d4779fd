#include "Src/core/database/Locks.h"

#include "Library/messages/MessageForm.h"
#include "Platform/db/DatabaseError.h"
#include "Platform/db/Routines.h"
#include "Platform/db/Statement.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/Messages.h"

#include <QCoreApplication>
#include <QDeadlineTimer>
#include <QThread>

#include <future>

namespace {

constexpr std::chrono::milliseconds RepaintInterval(200);

// Each question has a new transaction: it sees the server's connections as they were when it first looked.
QVariant AskAboutConnections(const QString& Sql, const TParams& Params)
{
    TTransaction Own(DM->MainDatabase, TTransaction::EWait::ReadOnly);
    return FirstValue(Own, Sql, Params);
}

// Empty when the connection is gone.
QString WorkstationOf(qint64 Connection)
{
    const QVariant Name = AskAboutConnections(R"(SELECT COALESCE(MON$REMOTE_HOST, MON$REMOTE_ADDRESS, '')
                                                 FROM MON$ATTACHMENTS
                                                 WHERE MON$ATTACHMENT_ID = :ID)",
                                              {{"ID", Connection}});
    return Name.isNull() ? QString() : Name.toString().isEmpty() ? "на същия компютър" : Name.toString();
}

qint64 MarkedBy(TLock Lock)
{
    return AskAboutConnections("SELECT CONNECTION_ID FROM LOCKS WHERE ID = :ID AND IS_LOCKED = 'T'",
                               {{"ID", Lock}})
        .toLongLong();
}

QString LockedSentence(const QString& Workstation)
{
    return QString("Друга работна станция%1 извършва същата операция.\r\n"
                   "Нищо не е записано. Опитайте отново след малко.")
        .arg(Workstation.isEmpty() ? QString() : " (" + Workstation + ')');
}

QString SelectLocks(const std::set<TLock>& Locks)
{
    QStringList Numbers;
    for (const TLock Lock : Locks)
        Numbers += QString::number(Lock);
    return QString(R"(SELECT IIF(IS_LOCKED = 'T', NULLIF(CONNECTION_ID, CURRENT_CONNECTION), NULL)
                      FROM LOCKS
                      WHERE ID IN (%1)
                      ORDER BY ID
                      WITH LOCK)")
        .arg(Numbers.join(", "));
}

// The first other connection that holds a row of these locks now; 0 when none does.
qint64 HolderOfRows(const std::set<TLock>& Locks)
{
    for (const TLock Lock : Locks)
        try {
            TTransaction Trying(DM->MainDatabase, TTransaction::EWait::NoWait);
            FirstValue(Trying, SelectLocks({Lock}));
        } catch (const EDatabaseError& Error) {
            if (!Error.IsConflict())
                throw;
            if (const qint64 Holder = RivalConnection(Error))
                return Holder;
        }
    return 0;
}

// Breaks the work off when the patience ends; false when the work has ended by itself.
bool BreakOffWhenDue(TDatabase& Database, const QDeadlineTimer& Patience,
                     const std::shared_future<void>& Done)
{
    if (Done.wait_for(Patience.remainingTimeAsDuration()) == std::future_status::ready)
        return false;
    do // between two calls of the work there is nothing to stop
        Database.CancelWork();
    while (Done.wait_for(RepaintInterval) != std::future_status::ready);
    Database.TakeLateStop();
    return true;
}

// Runs the work in another thread, and repaints the windows where it takes long. False when it was broken
// off, which a third thread does: a window that asks the database while it is painted waits with the work.
bool WaitWithLivingWindows(TDatabase& Database, const QDeadlineTimer& Patience,
                           const std::function<void()>& Work)
{
    const std::shared_future<void> Done = std::async(std::launch::async, Work);
    std::future<bool> Breaking;
    while (Done.wait_for(RepaintInterval) != std::future_status::ready) {
        if (!Breaking.valid())
            Breaking = std::async(std::launch::async, BreakOffWhenDue, std::ref(Database), Patience, Done);
        QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
    }
    const bool WasOverdue = Breaking.valid() && Breaking.get();
    try {
        Done.get();
        return true;
    } catch (const EDatabaseError& Error) {
        if (Error.IsConnectionLost() || !WasOverdue)
            throw;
        return false;
    }
}

// Takes the rows of the locks, and answers the living connection that has marked one as its own. One patience
// serves for all: the server's would begin anew with each row and with each holder of it.
std::optional<qint64> TakeRows(TTransaction& Transaction, const std::set<TLock>& Locks,
                               const QDeadlineTimer& Patience)
{
    TStatement Queue(Transaction, SelectLocks(Locks));
    QVariantList Marks;
    const auto Take = [&] {
        for (Queue.Execute(); Queue.Fetch();)
            Marks += Queue.Value(0);
    };
    if (!WaitWithLivingWindows(Transaction.Database(), Patience, Take))
        throw ELocked(HolderOfRows(Locks));
    for (const QVariant& Mark : Marks)
        if (!Mark.isNull() && !WorkstationOf(Mark.toLongLong()).isEmpty())
            return Mark.toLongLong();
    return {};
}

QHash<QString, QVariant> CommitLockProcedure(const QString& Procedure, TLock Lock)
{
    TTransaction Own(DM->MainDatabase);
    const auto Answer = CallProcedure(Own, Procedure, {{"ARESOURCE_ID", Lock}});
    Own.Commit();
    return Answer;
}

} // namespace

ELocked::ELocked(qint64 Connection) : EError(LockedSentence(WorkstationOf(Connection))), Holder(Connection) {}

// One patience serves all the locks; when it ends in the queue, this raises ELocked. A transaction that has
// not begun yet waits for a marked lock, too.
std::optional<qint64> QueueForLocks(TTransaction& Transaction, const std::set<TLock>& Locks)
{
    if (Locks.empty())
        return {};
    const QDeadlineTimer Patience(std::chrono::seconds(Transaction.Database().PatienceSeconds));
    const bool HasNothingToLose = !Transaction.IsActive();
    for (;;) {
        const auto Marker = TakeRows(Transaction, Locks, Patience);
        if (!Marker || !HasNothingToLose || Patience.hasExpired())
            return Marker;
        Transaction.Rollback(); // whoever has marked a lock needs its row to release it
        QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
        QThread::msleep(100);
    }
}

qint64 RivalConnection(const EDatabaseError& Conflict)
{
    return AskAboutConnections(R"(SELECT MON$ATTACHMENT_ID
                                  FROM MON$TRANSACTIONS
                                  WHERE MON$TRANSACTION_ID = :ID AND MON$ATTACHMENT_ID <> CURRENT_CONNECTION)",
                               {{"ID", Conflict.RivalTransaction()}})
        .toLongLong();
}

void OfferToDisconnect(const ELocked& Locked)
{
    const auto Box = MessageController().CreateMessageForm(
        Locked.Message() +
            "\r\n\r\nАко тази станция е угаснала или е блокирала, може да прекъснете връзката ѝ. "
            "Недовършената ѝ операция се отменя.",
        mtError, mbOK);
    Box->AddButton("Disconnect", "Прекъсни връзката ѝ", mrYes);
    if (Box->ShowModal() != mrYes)
        return;
    TTransaction Own(DM->MainDatabase);
    Execute(Own, "DELETE FROM MON$ATTACHMENTS WHERE MON$ATTACHMENT_ID = :ID", {{"ID", Locked.Holder}});
    Own.Commit();
}

TLastingLock::TLastingLock(TLock Lock) : FLock(Lock)
{
    if (CommitLockProcedure("SP_LOCK_RESOURCE", Lock)["ALOCK_SUCCESS"] != "T")
        throw ELocked(MarkedBy(Lock));
}

TLastingLock::~TLastingLock()
{
    try {
        CommitLockProcedure("SP_UNLOCK_RESOURCE", FLock);
    } catch (const EError&) { // the connection is gone, and its locks are free
    }
}

QString LockHolder(TLock Lock)
{
    const qint64 Connection = MarkedBy(Lock);
    return Connection ? WorkstationOf(Connection) : QString();
}
