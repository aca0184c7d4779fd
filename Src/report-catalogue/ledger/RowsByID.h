#pragma once

#include "Platform/db/Routines.h"
#include "Platform/db/RowStore.h"

// All rows of a SELECT, found by their first column. One pass over a table costs far less than the server's
// look into it for each of 100,000 lots.
class TRowsByID {
public:
    explicit TRowsByID(TTransaction& Transaction) : FTransaction(Transaction) {}

    // Adds to what it has; the columns are the same each time.
    void Read(const QString& Sql, const TParams& Params = {});

    const TFieldDefs& Fields() const { return FFields; }
    int Column(const QString& Name) const;
    int Count() const { return FRows.Count(); }
    int Find(int ID) const; // -1 when there is none

    // Null in the row -1.
    QVariant Value(int Row, int Column) const
    {
        return Row < 0 ? QVariant() : FRows.Value(Row, Column, FTransaction);
    }

private:
    TTransaction& FTransaction;
    TFieldDefs FFields;
    TRowStore FRows;
    QHash<int, std::vector<int>> FRowOfID; // in blocks of neighbouring IDs, as they are mostly asked for
};
