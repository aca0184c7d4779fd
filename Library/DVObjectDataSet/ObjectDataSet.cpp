#include "Library/DVObjectDataSet/ObjectDataSet.h"

#include "Platform/values/Errors.h"

#include <QScopedValueRollback>

namespace {

TFieldType FieldType(EPropKind Kind)
{
    using enum TFieldType;
    static constexpr TFieldType Types[] = {String,   String,   Integer, Integer, Integer,  Boolean, Float,
                                           Currency, Currency, Date,    Time,    DateTime, Blob,    Blob,
                                           Blob,     Memo,     Blob,    Memo,    LargeInt};
    return Types[static_cast<int>(Kind)];
}

bool IsEmptyKind(EPropKind Kind)
{
    return Kind == EPropKind::Bytes || Kind == EPropKind::VarBytes;
}

bool IsBlob(EPropKind Kind)
{
    return Kind >= EPropKind::Blob && Kind <= EPropKind::FormattedMemo;
}

} // namespace

TObjectDataSet::~TObjectDataSet()
{
    if (FView)
        FView->RemoveListener(*this);
}

void TObjectDataSet::Open(IDataView& List)
{
    if (GetDataView() != &List)
        SetDataView(&List);
    Open();
}

void TObjectDataSet::SetDataView(IDataView* View)
{
    Close();
    if (FView)
        FView->RemoveListener(*this);
    FView = View;
    if (FView)
        FView->AddListener(*this);
}

TFieldDefs TObjectDataSet::DoOpen()
{
    Check(GetDataView(), "There is no list of objects to show");
    TFieldDefs Result;
    FColumns.clear();
    for (const TPropFieldDef& Def : FView->FieldDefs())
        if (Def.Kind != EPropKind::None) {
            Result.push_back({Def.Name, FieldType(Def.Kind), Def.Size, Def.Required});
            FColumns.push_back(Def);
        }
    return Result;
}

void TObjectDataSet::Refresh()
{
    CheckBrowse();
    {
        const QScopedValueRollback Own(FOwnStep, true);
        ReadAgain();
    }
    ShowFrom(0);
}

void TObjectDataSet::ShowFrom(int Row)
{
    SetRow(Row);
    emit Rearranged();
    emit Scrolled();
}

// A document may have dropped rows without a word; until the refresh they read as null.
QVariant TObjectDataSet::Value(int Row, int Field) const
{
    const TPropFieldDef& Column = FColumns[Field];
    if (Row < 0 || Row >= KnownRows() || IsEmptyKind(Column.Kind))
        return {};
    if (!IsBlob(Column.Kind))
        return FitValue(FieldDefs()[Field], FView->GetValue(Row, Column.Name));
    const QByteArray Bytes = FView->GetBlob(Row, Column.Name);
    return Bytes.isEmpty() ? QVariant() : FitValue(FieldDefs()[Field], Bytes);
}

int TObjectDataSet::Find(const QList<int>& Fields, const QVariantList& Values, int Options, int From)
{
    QVariantList Keys;
    for (int At = 0; At < Fields.size(); ++At) {
        const EPropKind Kind = FColumns[Fields[At]].Kind;
        Check(Kind != EPropKind::Word && Kind < EPropKind::Bytes, "Can not compare object fields.");
        Keys += FitValue(FieldDefs()[Fields[At]], Values[At]);
    }
    return TDataSet::Find(Fields, Keys, Options, From);
}

IDataEdit& TObjectDataSet::Editor() const
{
    IDataEdit* Edit = FView ? FView->GetDataEdit() : nullptr;
    Check(Edit, "DataSet is not in edit mode");
    return *Edit;
}

int TObjectDataSet::DoInsert(int Row)
{
    const int Known = KnownRows();
    if (Row < Known)
        Editor().Insert(Row);
    else
        Row = Editor().Append();
    if (KnownRows() == Known) // a list that doesn't grow
        throw EAbort();
    FEditedId = RowId(Row);
    return Row;
}

void TObjectDataSet::DoEdit(int Row)
{
    FWritten.clear();
    FEditedId = RowId(Row);
    Editor().Edit();
}

void TObjectDataSet::DoSetValue(int Row, int Field, const QVariant& Value)
{
    const QVariant OldValue = this->Value(Row, Field);
    Write(Row, Field, Value);
    if (State() == EState::Edit)
        FWritten.push_back({Field, OldValue});
}

bool TObjectDataSet::IsEdited(int Row) const
{
    return Row >= 0 && Row < KnownRows() && RowId(Row) == FEditedId;
}

void TObjectDataSet::Write(int Row, int Field, const QVariant& Value)
{
    const TPropFieldDef& Column = FColumns[Field];
    Check(IsEdited(Row), "The edited row is gone");
    const QVariant Fitted = IsEmptyKind(Column.Kind) ? QVariant() : FitValue(FieldDefs()[Field], Value);
    if (IsBlob(Column.Kind))
        Editor().SetBlob(Row, Column.Name, Fitted.toByteArray());
    else
        Editor().SetValue(Row, Column.Name, Fitted);
}

int TObjectDataSet::DoPost(int Row, bool, const QVariantList&)
{
    const QScopedValueRollback Own(FOwnStep, true);
    Editor().Post();
    FWritten.clear();
    const int Now = FindRow(FEditedId);
    return Now < 0 ? Row : Now; // the filter may have taken it away
}

void TObjectDataSet::DoCancel(int Row, bool IsNew, const QVariantList&)
{
    const QScopedValueRollback Own(FOwnStep, true);
    while (!IsNew && IsEdited(Row) && !FWritten.empty()) {
        const TWritten Last = std::move(FWritten.back());
        FWritten.pop_back();
        Write(Row, Last.Field, Last.OldValue);
    }
    Editor().Cancel();
}

void TObjectDataSet::DoDelete(int Row)
{
    const QScopedValueRollback Own(FOwnStep, true);
    const int Known = KnownRows();
    Editor().Delete(Row);
    if (KnownRows() == Known) // a list that keeps its rows
        throw EAbort();
}

void TObjectDataSet::LeaveEdit()
{
    const QScopedValueRollback Own(FOwnStep, true);
    if (CanModify())
        Editor().Post();
}

// An edit stays with its object wherever others move it.
void TObjectDataSet::DataChanged(IDataView&, EDataChange Kind, int)
{
    if (FOwnStep || !IsOpen())
        return;
    if (IsEditing()) {
        if (const int Now = FindRow(FEditedId); Now >= 0 && Now != Row())
            ShowFrom(Now);
    } else if (Kind == EDataChange::Reset) {
        ShowFrom(0);
    } else if (Kind == EDataChange::Delete || Kind == EDataChange::Post) {
        ShowFrom(Row());
    }
}

void TObjectDataSet::DataViewGone(IDataView&)
{
    FView = nullptr;
    Close();
}
