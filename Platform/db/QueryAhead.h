#pragma once

#include "Platform/db/Query.h"
#include "Platform/db/Statement.h"

#include <thread>

// The first rows of another filter, read on a thread of their own while the old ones are shown. Only that
// thread touches them until it has ended.
struct TQuery::TAhead {
    quint64 Id = 0;
    QString Sql;
    QHash<QString, QVariant> Params;
    QList<int> KeyFields; // of the current row
    QVariantList Keys;
    bool ReadsToKey = false; // however far that is

    std::unique_ptr<TStatement> Statement;
    TRowStore Rows;
    bool HasMore = true;
    int Row = 0;
    std::exception_ptr Failure;

    bool IsOld = false; // the user has typed on
    std::thread Thread;

    void Read(TTransaction& Transaction);
};
