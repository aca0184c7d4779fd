#pragma once

#include "Src/core/database/Locks.h"
#include "Src/core/files/RowFile.h"
#include "Src/core/files/RowReaders.h"
#include "Src/nzok-lists/files/ListKinds.h"
#include "Src/nzok-lists/files/PastLists.h"

// How a list is taken over: what its rows hold, and which statements run before and after them. In the
// statements :PERIOD is the half-month of the list, and :LIST_DATE its date. A row may also have a value
// PERIOD of its own.
struct TListWork {
    std::unique_ptr<TTextRows> Reader;
    TRowFile Rows;
    QStringList Before = {}, After = {};
    std::vector<EPastList> Replaces = {}; // the parts that the list replaces, which are kept for earlier days
    std::vector<TLock> Locks = {};        // locks that sales need, too; they are held only during this work
    bool MayBeEmpty = false;
    std::function<void()> Finish = {}; // called after the last row, before the statements that follow
};

// The works of a list, in their order. A medicines' file
// has two, and the user is told the larger number of rows.
std::vector<TListWork> WorksFor(TNZOKUpdateType Type, const QString& FileName, QDate Date);

// These replace the codes of sulfonylureas, and the fund's notes, by those on the maker's server.
TListWork SulfanylUreaCodes(const QString& FileName);
TListWork FundNotes(const QString& FileName);
