#include "Src/core/database/ChangeDatabase.h"

#include "Platform/db/DatabaseError.h"
#include "Platform/forms/HeldTimers.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"

#include <QScopedValueRollback>

namespace {

class TUnitOfWork;
TUnitOfWork* RunningUnit = nullptr;

// The outermost call of ChangeDatabase, with all that join it.
class TUnitOfWork {
public:
    using TWork = std::function<void()>;

    std::vector<TWork> Undos, Sequels;

    void Run(const std::set<TLock>& Locks, const TWork& Work)
    {
        const THeldTimers Timers;
        Take(Locks);
        const QScopedValueRollback Running(RunningUnit, this);
        DM->MainTransaction.HandOver(&FTransaction);
        const auto HandBack = qScopeGuard([] { DM->MainTransaction.HandOver(nullptr); });
        DoOrUndo(
            [&] {
                Work();
                FTransaction.Commit();
            },
            [this] { FTransaction.Rollback(); });
    }

    void Join(std::set<TLock> Locks, const TWork& Work)
    {
        std::erase_if(Locks, [this](TLock Lock) { return FHeld.contains(Lock); });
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
    void Take(const std::set<TLock>& Locks)
    {
        if (const auto Marker = QueueForLocks(FTransaction, Locks))
            throw ELocked(*Marker);
        FHeld.insert(Locks.begin(), Locks.end());
    }

    // What failed first says more than a failure to roll back.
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
