#include "Src/core/database/ChangeDatabase.h"

#include "Platform/db/DatabaseError.h"
#include "Platform/forms/HeldTimers.h"
#include "Src/core/database/BrokenOff.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/Failures.h"

#include <QRandomGenerator>
#include <QScopedValueRollback>

std::function<void(TTransaction& Transaction)> CommitUnit = &TTransaction::Commit;

namespace {

class TUnitOfWork;
TUnitOfWork* RunningUnit = nullptr;

const auto ThisProgram = qint64(QRandomGenerator::system()->generate64());
qint64 LastUnit = 0;

// Marks the unit as the last one of this program: a commit whose answer gets lost may have been carried out
// all the same, and this row tells.
void NoteUnit()
{
    ExecSQL("UPDATE OR INSERT INTO LAST_UNIT (PROGRAM, UNIT) VALUES (:PROGRAM, :UNIT)",
            {{"PROGRAM", ThisProgram}, {"UNIT", ++LastUnit}});
}

// The server may still be committing, so this waits for the row's lock. When the connection is lost again, it
// asks anew: nobody goes on without an answer.
bool WasLastUnitCommitted()
{
    for (;;)
        try {
            AwaitConnection(); // windows read anew then, with the program's own transaction
            TTransaction Asking(DM->MainDatabase);
            return FirstValue(Asking, "SELECT UNIT FROM LAST_UNIT WHERE PROGRAM = :PROGRAM WITH LOCK",
                              {{"PROGRAM", ThisProgram}}) == LastUnit;
        } catch (const EDatabaseError& Error) {
            if (!Error.IsConnectionLost())
                throw;
        }
}

// The outermost call of ChangeDatabase, with all that join it.
class TUnitOfWork {
public:
    using TWork = std::function<void()>;

    std::vector<TWork> Undos, Sequels;

    void Run(const std::set<TLock>& Locks, const TWork& Work)
    {
        const THeldTimers Timers;
        Take(Locks);
        DoOrUndo(
            [&] {
                if (const auto Lost = WorkAndCommit(Work); Lost && !WasLastUnitCommitted())
                    throw EBrokenOff(*Lost);
            },
            [this] { FTransaction.Rollback(); });
    }

    void Join(std::set<TLock> Locks, const TWork& Work)
    {
        std::erase_if(Locks, [this](TLock Lock) { return FHeld.contains(Lock); });
        CheckOrder(Locks);
        const QScopedValueRollback Inside(FDepth, FDepth + 1);
        const QString Point = QString("SAVEPOINT INNER_%1").arg(FDepth);
        ExecSQL(Point);
        DoOrUndo(
            [&] {
                Take(Locks);
                Undos.push_back([this, Locks] {
                    std::erase_if(FHeld, [&](TLock Lock) { return Locks.contains(Lock); });
                });
                Work();
            },
            [&] { ExecSQL("ROLLBACK TO " + Point); });
    }

private:
    // Answers the failure that came in place of the server's answer to the commit, if that was lost.
    std::optional<EDatabaseError> WorkAndCommit(const TWork& Work)
    {
        const QScopedValueRollback Running(RunningUnit, this);
        DM->MainTransaction.HandOver(&FTransaction);
        const auto HandBack = qScopeGuard([] { DM->MainTransaction.HandOver(nullptr); });
        Work();
        NoteUnit();
        try {
            CommitUnit(FTransaction);
            return {};
        } catch (const EDatabaseError& Error) {
            if (!Error.IsConnectionLost())
                throw;
            return Error;
        }
    }

    void Take(const std::set<TLock>& Locks)
    {
        if (const auto Marker = QueueForLocks(FTransaction, Locks))
            throw ELocked(*Marker);
        FHeld.insert(Locks.begin(), Locks.end());
    }

    // Two units that take locks in different orders may wait for each other. Tests refuse that; for a user
    // the risk is better than a refusal.
    void CheckOrder(const std::set<TLock>& More) const
    {
        static const bool IsTest = qEnvironmentVariableIsSet("TAVORIN_TEST");
        Check(!IsTest || More.empty() || FHeld.empty() || *More.begin() > *FHeld.rbegin(),
              "A lock below those that are held belongs to the outer unit");
    }

    // Tells what failed first, which says more than a failure to roll back.
    void DoOrUndo(const TWork& Work, const TWork& RollBack)
    {
        const size_t UndosBefore = Undos.size(), SequelsBefore = Sequels.size();
        try {
            Work();
        } catch (...) {
            try {
                RollBack();
            } catch (const EDatabaseError&) {
            }
            for (; Undos.size() > UndosBefore; Undos.pop_back())
                Undos.back()();
            Sequels.resize(SequelsBefore);
            throw;
        }
    }

    TTransaction FTransaction{DM->MainDatabase};
    std::set<TLock> FHeld;
    int FDepth = 0;
};

std::vector<TUnitOfWork::TWork> RunOutermost(const std::set<TLock>& Locks, const TUnitOfWork::TWork& Work)
try {
    TUnitOfWork Unit;
    Unit.Run(Locks, Work);
    return std::move(Unit.Sequels);
} catch (const EDatabaseError& Error) {
    if (Error.IsConflict())
        throw ELocked(RivalConnection(Error));
    throw;
}

} // namespace

void ChangeDatabase(const std::vector<TLock>& Locks, const std::function<void()>& Work)
{
    const std::set<TLock> Rising(Locks.begin(), Locks.end());
    if (RunningUnit)
        return RunningUnit->Join(Rising, Work);
    // The rows are stored: one sequel that fails keeps no other from following them.
    std::exception_ptr FirstFailure;
    for (const auto& Sequel : RunOutermost(Rising, Work))
        try {
            Sequel();
        } catch (...) {
            FirstFailure = FirstFailure ? FirstFailure : std::current_exception();
        }
    if (FirstFailure)
        std::rethrow_exception(FirstFailure);
}

void OnRollback(std::function<void()> Undo)
{
    Check(RunningUnit != nullptr, "Writing stands inside ChangeDatabase");
    RunningUnit->Undos.push_back(std::move(Undo));
}

void AfterCommit(std::function<void()> Work)
{
    if (RunningUnit)
        RunningUnit->Sequels.push_back(std::move(Work));
    else
        Work();
}

void PostDatabaseEvent(const QString& Name)
{
    ChangeDatabase({}, [&] { ExecStoredProc("SP_NOTIFY_ALL_OF", {{"AEVENT_NAME", Name}}); });
}
