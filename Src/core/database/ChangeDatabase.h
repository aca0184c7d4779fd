#pragma once

#include "Src/core/database/Locks.h"

#include <functional>
#include <type_traits>
#include <vector>

// The one way to write, a unit of work: takes the locks, runs the work in a transaction
// of its own and commits once; whatever it raises rolls all of it back and travels on.
// Timers and events of the database wait until it has ended. Where another workstation
// holds a lock or a row for too long, it raises ELocked. When the connection is lost
// during the commit, it waits for the next one and asks what has become of the commit.
//
//     ChangeDatabase({lkSales, lkStock, lkArticles, lkMoves}, [&] { Sale.Store(); });
//
// A call inside another one's work joins it: its changes are committed, and its locks released, with the
// outer one's. When it fails and the outer one goes on, only its own changes are undone.
void ChangeDatabase(const std::vector<TLock>& Locks, const std::function<void()>& Work);

// Work inside a unit that changes objects along with their rows calls this.
// Undo runs when the changes made from here on are rolled back, the latest
// first; it must not fail. What it names must outlive the outermost unit.
void OnRollback(std::function<void()> Undo);

// Sets a variable now, and back when the changes made from here on are rolled back: an ID that was drawn, or
// what a row holds. A server that died will draw that ID again, for somebody else.
template <typename T>
void SetUntilRollback(T& Field, const std::type_identity_t<T>& Value)
{
    OnRollback([&Field, Before = Field] { Field = Before; });
    Field = Value;
}

// Runs when the outermost unit has been committed and has let go of its locks; outside a unit, at once.
void AfterCommit(std::function<void()> Work);

// Commits the outermost unit; tests replace it to lose the server's answer.
extern std::function<void(TTransaction& Transaction)> CommitUnit;

// Tells all workstations, this one included; inside a unit of work, when its changes are committed.
void PostDatabaseEvent(const QString& Name);
