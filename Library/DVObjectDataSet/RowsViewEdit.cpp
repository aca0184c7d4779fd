// Changing rows through a view. Some lists tell of a change and some don't, so a view keeps step with what it
// passes on by itself and listens only for what others do.
#include "Library/DVObjectDataSet/RowsView.h"

#include <QScopedValueRollback>

template <typename TStep, typename... TArgs>
auto TRowsView::Pass(TStep Step, TArgs... Args)
{
    const QScopedValueRollback Own(FOwnStep, true);
    return (Editor().*Step)(Args...);
}

int TRowsView::Append()
{
    const int End = RecordCount();
    FPendingRow = Pass(&IDataEdit::Append);
    if (FPendingRow < 0)
        return -1;
    if (FActive)
        Include(FPendingRow, End);
    const int Row = FActive ? End : FPendingRow;
    Notify(EDataChange::Insert, Row);
    return Row;
}

void TRowsView::Insert(int Index)
{
    const int At = EditedRow(Index);
    const int Known = FSource->RecordCount();
    Pass(&IDataEdit::Insert, At);
    if (FSource->RecordCount() == Known)
        return;
    FPendingRow = At;
    if (FActive)
        Include(At, Index);
    Notify(EDataChange::Insert, Index);
}

void TRowsView::Delete(int Index)
{
    const int At = EditedRow(Index);
    const int Known = FSource->RecordCount();
    Pass(&IDataEdit::Delete, At);
    if (FSource->RecordCount() == Known)
        return;
    FPendingRow = -1;
    if (FActive)
        Exclude(At);
    Notify(EDataChange::Delete, Index);
}

void TRowsView::Edit()
{
    Pass(&IDataEdit::Edit);
    Notify(EDataChange::Edit);
}

void TRowsView::Post()
{
    Pass(&IDataEdit::Post);
    FPendingRow = -1;
    Rearrange();
    Notify(EDataChange::Post);
}

void TRowsView::Cancel()
{
    const int Known = FSource ? FSource->RecordCount() : 0;
    Pass(&IDataEdit::Cancel);
    const int Removed = FSource->RecordCount() < Known ? std::exchange(FPendingRow, -1) : -1;
    Notify(EDataChange::Cancel, FActive && Removed >= 0 ? Exclude(Removed) : Removed);
}

void TRowsView::SetValue(int Row, const QString& FieldName, const QVariant& Value)
{
    Editor().SetValue(EditedRow(Row), FieldName, Value);
}

void TRowsView::SetBlob(int Row, const QString& FieldName, const QByteArray& Bytes)
{
    Editor().SetBlob(EditedRow(Row), FieldName, Bytes);
}

void TRowsView::DataChanged(IDataView&, EDataChange Kind, int Index)
{
    if (FOwnStep)
        return;
    if (FActive && Kind == EDataChange::Insert) {
        Include(Index, RecordCount());
        Index = RecordCount() - 1;
    } else if (FActive && Index >= 0 && (Kind == EDataChange::Delete || Kind == EDataChange::Cancel)) {
        Index = Exclude(Index);
    } else if (Kind == EDataChange::Post || Kind == EDataChange::Reset) {
        Rearrange();
    }
    Notify(Kind, Index);
}

// The source can't be asked for anything any more.
void TRowsView::DataViewGone(IDataView&)
{
    FSource = nullptr;
    Refresh();
}
