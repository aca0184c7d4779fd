#pragma once

#include "Src/core/database/Locks.h"
#include "Src/core/files/RowFile.h"
#include "Src/core/files/RowReaders.h"
#include "Src/nzok-lists/files/ListKinds.h"
#include "Src/nzok-lists/files/PastLists.h"

// How a list is taken over: what stands in its rows, and what happens to the tables before and behind them.
// In the statements :PERIOD is the half-month of the list, and :LIST_DATE its date; a row may have a value
// PERIOD, too.
struct TListWork {
    std::unique_ptr<TTextRows> Reader;
    TRowFile Rows;
    QStringList Before = {}, After = {};
    std::vector<EPastList> Replaces = {}; // what it writes over is kept for the days before
    std::vector<TLock> Locks = {}; // that sales need, too: they are held only for this work
    bool MayBeEmpty = false;
    std::function<void()> Finish = {}; // between the last row and the statements behind it
};

// One after the other. A medicines' file has two, of which the last is counted.
std::vector<TListWork> WorksFor(TNZOKUpdateType Type, const QString& FileName, QDate Date);

// Replaces the codes of a group of products, or the fund's notes, by what the maker's server has.
TListWork SulfanylUreaCodes(const QString& FileName);
TListWork FundNotes(const QString& FileName);
