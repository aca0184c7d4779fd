#include "Src/report-catalogue/ledger/ReckonedRows.h"

#include "Platform/values/Errors.h"
#include "Src/report-catalogue/ledger/DictionaryKey.h"

#include <numeric>

namespace {

// What the rows have in one column, ready to be compared. Null is the least.
class TSortKeys {
public:
    TSortKeys(int Count, const std::function<QVariant(int Row)>& ValueOf, bool IsDescending)
        : FNumbers(Count), FSign(IsDescending ? -1 : 1)
    {
        for (int Row = 0; Row < Count; ++Row) {
            const QVariant Value = ValueOf(Row);
            if (Value.isNull()) {
                FNumbers[Row] = std::numeric_limits<double>::lowest();
            } else if (Value.typeId() == QMetaType::QString) {
                FTexts.resize(Count);
                FTexts[Row] = DictionaryKey(Value.toString());
            } else {
                FNumbers[Row] = Value.toDouble();
            }
        }
    }

    int Compare(int A, int B) const
    {
        if (FNumbers[A] != FNumbers[B])
            return FNumbers[A] < FNumbers[B] ? -FSign : FSign;
        return FTexts.empty() ? 0 : FSign * FTexts[A].compare(FTexts[B]);
    }

private:
    std::vector<double> FNumbers;
    std::vector<std::string> FTexts;
    int FSign;
};

} // namespace

TFieldDefs TReckonedRows::DoOpen()
{
    FColumns.clear();
    FValues.clear();
    FJoined.clear();
    Sort(Reckon());
    return FColumns;
}

void TReckonedRows::AddColumn(const QString& Name, TFieldType Type, TValueOf ValueOf)
{
    FColumns.push_back({Name, Type});
    FValues.push_back(std::move(ValueOf));
}

void TReckonedRows::AddColumns(const TRowsByID& Table, const std::function<int(int Row)>& RowOfTable)
{
    for (int At = 0; const TFieldDef& Field : Table.Fields())
        AddColumn(Field.Name, Field.Type,
                  [&Table, RowOfTable, At = At++](int Row) { return Table.Value(RowOfTable(Row), At); });
}

void TReckonedRows::Join(const QString& KeyColumn, const QString& Sql)
{
    TRowsByID& Table = FJoined.emplace_back(Transaction);
    Table.Read(Sql);
    const TValueOf KeyOf = Column(KeyColumn);
    for (int At = 1; At < std::ssize(Table.Fields()); ++At)
        AddColumn(Table.Fields()[At].Name, Table.Fields()[At].Type, [&Table, KeyOf, At](int Row) {
            const QVariant Key = KeyOf(Row);
            return Key.isNull() ? Key : Table.Value(Table.Find(Key.toInt()), At);
        });
}

const TReckonedRows::TValueOf& TReckonedRows::Column(const QString& Name) const
{
    const auto Found = std::ranges::find(FColumns, Name, &TFieldDef::Name);
    Check(Found != FColumns.end(), "Field not found: " + Name);
    return FValues[Found - FColumns.begin()];
}

void TReckonedRows::Sort(int Count)
{
    std::vector<TSortKeys> Keys;
    for (const QString& Item : FOrderBy.split(','))
        Keys.emplace_back(Count, Column(Item.trimmed().section(' ', 0, 0)), Item.endsWith(" DESC"));
    FOrder.resize(Count);
    std::iota(FOrder.begin(), FOrder.end(), 0);
    std::ranges::stable_sort(FOrder, [&](int A, int B) {
        for (const TSortKeys& Each : Keys)
            if (const int Order = Each.Compare(A, B))
                return Order < 0;
        return false;
    });
}
