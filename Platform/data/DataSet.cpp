#include "Platform/data/DataSet.h"

#include "Platform/data/CompareValues.h"
#include "Platform/values/Errors.h"

#include <climits>

namespace {

void Call(const std::function<void()>& Hook)
{
    if (Hook)
        Hook();
}

} // namespace

void TDataSet::Open()
{
    if (IsOpen())
        return;
    FFields = DoOpen();
    FIndexOfName.clear();
    for (int At = 0; At < static_cast<int>(FFields.size()); ++At)
        if (const QString Name = FFields[At].Name.toUpper(); !FIndexOfName.contains(Name))
            FIndexOfName.insert(Name, At); // of two equal names the first is found
    FState = EState::Browse;
    Fetch(1);
    SetRow(0);
    emit Opened();
    emit Scrolled();
}

void TDataSet::Close()
{
    if (!IsOpen())
        return;
    if (IsEditing())
        LeaveEdit();
    DoClose();
    FState = EState::Inactive;
    FRow = -1;
    FEof = true;
    emit Closed();
}

void TDataSet::Refresh()
{
    const int OldRow = FRow;
    THeldStill Still(*this);
    if (Reopen() || OldRow < 0)
        return;
    Fetch(OldRow + 1);
    MoveTo(qMin(OldRow, KnownRows() - 1));
}

QVariantList TDataSet::CurrentKey()
{
    QVariantList Values;
    if (FRow >= 0)
        for (const QString& Key : KeyFields.split(';', Qt::SkipEmptyParts))
            Values += Field(Key).Value();
    return Values;
}

bool TDataSet::Reopen()
{
    const QVariantList KeyValues = CurrentKey();
    THeldStill Still(*this);
    Close();
    Open();
    return !KeyValues.isEmpty() && Locate(KeyFields, KeyValues);
}

int TDataSet::FieldIndex(const QString& Name) const
{
    const auto Found = FIndexOfName.constFind(Name);
    return Found != FIndexOfName.cend() ? *Found : FIndexOfName.value(Name.toUpper(), -1);
}

TField TDataSet::Field(const QString& Name)
{
    const int Index = FieldIndex(Name);
    Check(Index >= 0, "Field not found: " + Name);
    return TField(*this, Index);
}

void TDataSet::Next()
{
    if (FRow < 0)
        return;
    Fetch(FRow + 2);
    if (FRow + 1 < KnownRows())
        MoveTo(FRow + 1);
    else {
        CheckBrowse();
        FEof = true;
    }
}

void TDataSet::Prior()
{
    if (FRow > 0)
        MoveTo(FRow - 1);
}

void TDataSet::MoveTo(int Row)
{
    CheckBrowse();
    Fetch(Row + 1);
    if (Row != FRow)
        Call(BeforeScroll);
    const bool Moved = Row != FRow;
    SetRow(Row);
    if (Moved)
        emit Scrolled();
}

void TDataSet::SetRow(int Row)
{
    FRow = qBound(-1, Row, KnownRows() - 1);
    if (FRow < 0 && KnownRows() > 0)
        FRow = 0;
    FEof = FRow < 0;
}

int TDataSet::RowCount()
{
    Fetch(INT_MAX);
    return KnownRows();
}

QVariant TDataSet::Value(int Row, const QString& Field) const
{
    const int Index = FieldIndex(Field);
    Check(Index >= 0, "Field not found: " + Field);
    return Value(Row, Index);
}

QVariantList TDataSet::Values(int Row) const
{
    QVariantList Result;
    for (int Field = 0; Field < static_cast<int>(FFields.size()); ++Field)
        Result += Value(Row, Field);
    return Result;
}

bool TDataSet::Locate(const QString& Fields, const QVariantList& Values, int Options)
{
    QList<int> Indexes;
    for (const QString& Name : Fields.split(';', Qt::SkipEmptyParts))
        Indexes += Field(Name.trimmed()).Index();
    Check(Indexes.size() == Values.size(), "As many values as fields are needed to locate a row");
    CheckBrowse();
    const int Found = Find(Indexes, Values, Options);
    if (Found >= 0)
        MoveTo(Found);
    return Found >= 0;
}

int TDataSet::Find(const QList<int>& Fields, const QVariantList& Values, int Options, int From)
{
    for (int Row = From;; ++Row) {
        if (Row >= KnownRows())
            Fetch(Row + 1);
        if (Row >= KnownRows())
            return -1;
        bool Same = true;
        for (int At = 0; Same && At < Fields.size(); ++At)
            Same = SameValue(Value(Row, Fields[At]), Values[At], Options);
        if (Same)
            return Row;
    }
}

int TDataSet::FindRow(TBookmark Bookmark) const
{
    for (int Row = 0; Row < KnownRows(); ++Row)
        if (RowId(Row) == Bookmark)
            return Row;
    return -1;
}

bool TDataSet::GoTo(TBookmark Bookmark)
{
    const int Row = Bookmark ? FindRow(Bookmark) : -1;
    if (Row >= 0)
        MoveTo(Row);
    return Row >= 0;
}

void TDataSet::SetState(EState State)
{
    if (FState == State)
        return;
    FState = State;
    emit StateChanged();
}

void TDataSet::TellOfRow(void (TDataSet::*Signal)(int), int Row)
{
    if (RowsDependOnEachOther())
        emit Rearranged();
    else
        emit(this->*Signal)(Row);
}

void TDataSet::Edit()
{
    if (IsEditing())
        return;
    Check(IsOpen() && CanModify(), "DataSet is not in edit mode");
    if (IsEmpty())
        return Insert();
    Call(BeforeEdit);
    FOldValues = Values(FRow);
    DoEdit(FRow);
    SetState(EState::Edit);
}

void TDataSet::Insert()
{
    BeginInsert(qMax(FRow, 0));
}

void TDataSet::Append()
{
    CheckBrowse();
    BeginInsert(RowCount());
}

void TDataSet::BeginInsert(int Row)
{
    CheckBrowse();
    Check(IsOpen() && CanModify(), "DataSet is not in edit mode");
    Call(BeforeInsert);
    FOldValues.clear();
    const int At = DoInsert(Row);
    SetRow(At);
    FState = EState::Insert;
    emit RowInserted(At);
    emit StateChanged();
    emit Scrolled();
    Call(OnNewRow);
}

void TDataSet::SetValue(int Field, const QVariant& Value)
{
    Check(IsEditing(), "Dataset not in edit or insert mode");
    DoSetValue(FRow, Field, Value);
    emit FieldChanged(Field);
    emit RowChanged(FRow);
}

void TDataSet::Post()
{
    if (!IsEditing())
        return;
    Call(BeforePost);
    const int Old = FRow;
    const int Now = DoPost(FRow, FState == EState::Insert, FOldValues);
    SetState(EState::Browse);
    SetRow(Now);
    if (Now != Old)
        emit Rearranged();
    else
        TellOfRow(&TDataSet::RowChanged, Now);
    emit Posted();
}

void TDataSet::Cancel()
{
    if (!IsEditing())
        return;
    const int Row = FRow;
    const bool WasNew = FState == EState::Insert;
    DoCancel(Row, WasNew, FOldValues);
    FState = EState::Browse;
    SetRow(Row);
    TellOfRow(WasNew ? &TDataSet::RowRemoved : &TDataSet::RowChanged, Row);
    emit StateChanged();
    emit Scrolled();
}

void TDataSet::Delete()
{
    if (FState == EState::Insert)
        return Cancel();
    if (IsEditing())
        Cancel();
    Check(IsOpen() && CanModify(), "DataSet is not in edit mode");
    if (IsEmpty())
        return;
    Call(BeforeDelete);
    const int Row = FRow;
    DoDelete(Row);
    Fetch(Row + 1);
    SetRow(Row);
    TellOfRow(&TDataSet::RowRemoved, Row);
    emit Deleted();
    emit Scrolled();
}

void TDataSet::CheckBrowse()
{
    Check(IsOpen(), "Cannot perform this operation on a closed dataset");
    Post();
}

int TDataSet::DoInsert(int)
{
    throw EAssertion("DataSet is not in edit mode");
}
void TDataSet::DoSetValue(int, int, const QVariant&)
{
    throw EAssertion("DataSet is not in edit mode");
}
int TDataSet::DoPost(int Row, bool, const QVariantList&)
{
    return Row;
}
void TDataSet::DoDelete(int)
{
    throw EAssertion("DataSet is not in edit mode");
}

void TDataSet::DoCancel(int Row, bool IsNew, const QVariantList& OldValues)
{
    if (IsNew)
        return DoDelete(Row);
    for (int Field = 0; Field < OldValues.size(); ++Field)
        DoSetValue(Row, Field, OldValues[Field]);
}
