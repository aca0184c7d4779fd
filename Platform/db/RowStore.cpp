#include "Platform/db/RowStore.h"

#include "Platform/db/Statement.h"

#include <ibase.h>

#include <cstring>

namespace {

constexpr size_t PageSize = 256 * 1024;

// A text's place in its row.
struct TTextPlace {
    quint32 Start;
    quint32 Size;
};

} // namespace

void TRowStore::Reset(const TColumns& Columns)
{
    FColumns = Columns;
    FRows.clear();
    FPages.clear();
    FPageSize = FUsed = 0;
    FPlaces.clear();
    FFixedSize = (Columns.size() + 7) / 8; // a bit for each null
    for (const TColumn& Column : Columns) {
        FPlaces.push_back(static_cast<unsigned>(FFixedSize));
        FFixedSize += Column.IsText() ? sizeof(TTextPlace) : Column.Length;
    }
}

char* TRowStore::Room(size_t Size)
{
    if (FUsed + Size > FPageSize) {
        FPageSize = qMax(PageSize, Size);
        FPages.push_back(std::make_unique_for_overwrite<char[]>(FPageSize));
        FUsed = 0;
    }
    char* Result = FPages.back().get() + FUsed;
    FUsed += Size;
    return Result;
}

void TRowStore::Add(const TStatement& Fetched)
{
    const char* Source = Fetched.Row();
    size_t Size = FFixedSize;
    for (const TColumn& Column : FColumns)
        if (Column.Type == SQL_VARYING)
            Size += *reinterpret_cast<const unsigned short*>(Source + Column.Offset);
        else if (Column.Type == SQL_TEXT)
            Size += Column.Length;
    char* Row = Room(Size);
    memset(Row, 0, (FColumns.size() + 7) / 8);
    quint32 Tail = static_cast<quint32>(FFixedSize);
    for (size_t At = 0; At < FColumns.size(); ++At) {
        const TColumn& Column = FColumns[At];
        if (*reinterpret_cast<const short*>(Source + Column.NullOffset) != 0) {
            Row[At / 8] |= static_cast<char>(1 << At % 8);
            continue;
        }
        const char* Data = Source + Column.Offset;
        if (!Column.IsText()) {
            memcpy(Row + FPlaces[At], Data, Column.Length);
            continue;
        }
        TTextPlace Span{Tail, Column.Length};
        if (Column.Type == SQL_VARYING) {
            Span.Size = *reinterpret_cast<const unsigned short*>(Data);
            Data += 2;
        }
        memcpy(Row + FPlaces[At], &Span, sizeof Span);
        memcpy(Row + Span.Start, Data, Span.Size);
        Tail += Span.Size;
    }
    FRows.push_back(Row);
}

QVariant TRowStore::Value(int Row, int Index, TTransaction& Transaction) const
{
    const char* Data = FRows[Row];
    if (Data[Index / 8] & (1 << Index % 8))
        return {};
    const TColumn& Column = FColumns[Index];
    const char* Place = Data + FPlaces[Index];
    if (!Column.IsText())
        return Column.Decode(Place, Column.Length, Transaction);
    TTextPlace Span;
    memcpy(&Span, Place, sizeof Span);
    return Column.Decode(Data + Span.Start, Span.Size, Transaction);
}

void TRowStore::Insert(int Row)
{
    char* Empty = Room(FFixedSize);
    memset(Empty, 0xFF, (FColumns.size() + 7) / 8);
    FRows.insert(FRows.begin() + Row, Empty);
}
