#pragma once

#include "Platform/db/Column.h"

#include <memory>
#include <vector>

class TStatement;

// The rows that a query has read, packed as the server sent them: fixed columns at fixed places, texts behind
// them without their unused length. A value is made when it is asked for, so a list of 100,000 rows costs
// little more than its own bytes.
class TRowStore {
public:
    void Reset(const TColumns& Columns);
    void Add(const TStatement& Fetched);
    int Count() const { return static_cast<int>(FRows.size()); }
    QVariant Value(int Row, int Column, TTransaction& Transaction) const;

    // Data sets that edit need these: a row's identity, an empty row, a row taken out.
    const char* Id(int Row) const { return FRows[Row]; }
    void Insert(int Row);
    void Remove(int Row) { FRows.erase(FRows.begin() + Row); }

private:
    char* Room(size_t Size);

    TColumns FColumns;
    std::vector<unsigned> FPlaces; // of each column in a packed row
    size_t FFixedSize = 0;
    std::vector<std::unique_ptr<char[]>> FPages;
    size_t FUsed = 0;
    size_t FPageSize = 0;
    std::vector<const char*> FRows;
};
