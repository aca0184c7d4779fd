#include "Platform/data/MemTable.h"

#include "Platform/data/CompareValues.h"
#include "Platform/values/Errors.h"

#include <QScopedValueRollback>

#include <algorithm>

TMemTable::TMemTable(TFieldDefs Fields, QObject* Owner) : TDataSet(Owner), FFields(std::move(Fields)) {}

void TMemTable::AppendRow(const QVariantList& Values)
{
    Append();
    for (int Field = 0; Field < Values.size(); ++Field)
        DoSetValue(Row(), Field, Values[Field]);
    Post();
}

std::vector<TMemTable::TRecord> TMemTable::Rows() const
{
    std::vector<const TRow*> All;
    for (const auto* Rows : {&FRows, &FLeftOut})
        for (const auto& Row : *Rows)
            All.push_back(Row.get());
    std::ranges::sort(All, {}, &TRow::Id);
    std::vector<TRecord> Result;
    for (const TRow* Row : All)
        Result.push_back({*this, Row->Values});
    return Result;
}

TMemTable::TRecord TMemTable::Current() const
{
    return {*this, Row() < 0 ? QVariantList() : FRows[Row()]->Values};
}

void TMemTable::ChangeShown(const std::function<void()>& Change)
{
    CheckBrowse();
    const THeldStill Still(*this);
    const TBookmark Place = Bookmark();
    {
        const QScopedValueRollback Unsorted(FSort, {});
        for (int Row = 0; Row < KnownRows(); ++Row) {
            MoveTo(Row);
            Change();
        }
        CheckBrowse();
    }
    Arrange();
    emit Rearranged();
    GoTo(Place);
}

void TMemTable::Refill(const std::function<void()>& Fill)
{
    const THeldStill Still(*this);
    const int Place = Row();
    Clear();
    Fill();
    if (!IsEmpty())
        MoveTo(qBound(0, Place, KnownRows() - 1));
}

void TMemTable::Clear()
{
    if (IsEditing())
        Cancel();
    FRows.clear();
    FLeftOut.clear();
    if (!IsOpen())
        return;
    SetRow(-1);
    emit Rearranged();
    emit Scrolled();
}

bool TMemTable::Before(const TRow& A, const TRow& B) const
{
    for (const TSortColumn& Column : FSort)
        if (const int Order = CompareValues(A.Values[Column.Field], B.Values[Column.Field], true))
            return Column.Descending ? Order > 0 : Order < 0;
    return A.Id < B.Id;
}

// Finds a column also while the table is closed.
int TMemTable::IndexOf(const QString& Name) const
{
    const auto Found = std::find_if(FFields.begin(), FFields.end(), [&](const TFieldDef& Field) {
        return Field.Name.compare(Name, Qt::CaseInsensitive) == 0;
    });
    Check(Found != FFields.end(), "Field not found: " + Name);
    return static_cast<int>(Found - FFields.begin());
}

void TMemTable::SortBy(const QString& Columns)
{
    if (IsOpen())
        CheckBrowse();
    std::vector<TSortColumn> Sort;
    for (const QString& Column : Columns.split(';', Qt::SkipEmptyParts)) {
        const bool Descending = Column.endsWith(" desc", Qt::CaseInsensitive);
        const QString Name = Descending ? Column.chopped(5) : Column;
        Sort.push_back({IndexOf(Name), Descending});
    }
    FSort = std::move(Sort);
    const TBookmark Place = Bookmark();
    Arrange();
    if (!IsOpen())
        return;
    emit Rearranged();
    GoTo(Place);
}

void TMemTable::Arrange()
{
    std::sort(FRows.begin(), FRows.end(), [&](const auto& A, const auto& B) { return Before(*A, *B); });
}

void TMemTable::SetFilter(const TRowFilter& Filter)
{
    if (IsOpen())
        CheckBrowse();
    const TBookmark Place = Bookmark();
    std::move(FLeftOut.begin(), FLeftOut.end(), std::back_inserter(FRows));
    FLeftOut.clear();
    Arrange();
    const auto Rest = std::stable_partition(FRows.begin(), FRows.end(), [&](const auto& Row) {
        return Passes(Filter, [&](const QString& Name) { return Row->Values[IndexOf(Name)]; });
    });
    std::move(Rest, FRows.end(), std::back_inserter(FLeftOut));
    FRows.erase(Rest, FRows.end());
    if (!IsOpen())
        return;
    SetRow(FRows.empty() ? -1 : 0);
    emit Rearranged();
    if (!GoTo(Place))
        emit Scrolled();
}

void TMemTable::CopyFrom(TDataSet& Source)
{
    if (!Source.IsOpen())
        Source.Open();
    const int Rows = Source.RowCount();
    THeldStill Still(*this);
    for (int Row = 0; Row < Rows; ++Row)
        AppendRow(Source, Row);
}

void TMemTable::AppendRow(const TDataSet& Source, int Row)
{
    QVariantList Values;
    for (const TFieldDef& Field : FFields) {
        const int Index = Source.FieldIndex(Field.Name);
        Values += Index < 0 ? QVariant() : Source.Value(Row, Index);
    }
    AppendRow(Values);
}

int TMemTable::DoInsert(int Row)
{
    auto New = std::make_unique<TRow>(TRow{++FLastId, QVariantList(static_cast<int>(FFields.size()))});
    FRows.insert(FRows.begin() + Row, std::move(New));
    return Row;
}

void TMemTable::DoSetValue(int Row, int Field, const QVariant& Value)
{
    FRows[Row]->Values[Field] = FitValue(FFields[Field], Value);
}

int TMemTable::DoPost(int Row, bool, const QVariantList&)
{
    if (FSort.empty())
        return Row;
    std::unique_ptr<TRow> Moved = std::move(FRows[Row]);
    FRows.erase(FRows.begin() + Row);
    const auto Place = std::upper_bound(FRows.begin(), FRows.end(), Moved,
                                        [&](const auto& A, const auto& B) { return Before(*A, *B); });
    return static_cast<int>(FRows.insert(Place, std::move(Moved)) - FRows.begin());
}

void TMemTable::DoDelete(int Row)
{
    FRows.erase(FRows.begin() + Row);
}
