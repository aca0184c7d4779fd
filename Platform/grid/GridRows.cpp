// The grid's way through the rows: its current row and that of the data set are one, and rows are read as the
// user comes near them.
#include "Platform/grid/Grid.h"

#include "Platform/forms/Guard.h"
#include "Platform/grid/GridHeader.h"
#include "Platform/grid/GridModel.h"

#include <QScopedValueRollback>
#include <QScrollBar>

bool TGrid::MoveTo(int Row)
{
    if (!FModel->IsFollowing())
        return false;
    TDataSet& Rows = *DataSet();
    if (Row == Rows.Row())
        return true;
    const QScopedValueRollback Moving(FMoving, true);
    return Guarded([&] {
        const int Old = Rows.Row(), Count = Rows.KnownRows();
        FinishRow();
        if (Rows.KnownRows() < Count) // the last row was new, and nobody filled it
            Row -= Row > Old;
        else if (Rows.Row() != Old) // posted, it found another place in the order
            Row += (Row >= Rows.Row() && Row < Old) - (Row > Old && Row <= Rows.Row());
        Rows.MoveTo(Row);
    });
}

void TGrid::ShowCurrent()
{
    if (FMoving || !FModel->IsFollowing())
        return;
    const int Column = FColumn >= 0 && FColumn < FModel->columnCount() ? FColumn : FHeader->logicalIndexAt(0);
    const QModelIndex Index = FModel->index(DataSet()->Row(), qMax(Column, 0));
    const auto Rows =
        selectionBehavior() == SelectRows ? QItemSelectionModel::Rows : QItemSelectionModel::NoUpdate;
    if (state() == EditingState && Index.row() != currentIndex().row()) // what is typed isn't for this row
        closeEditor(indexWidget(currentIndex()), QAbstractItemDelegate::RevertModelCache);
    if (Index != currentIndex())
        selectionModel()->setCurrentIndex(Index, QItemSelectionModel::ClearAndSelect | Rows);
}

// After a refresh or in another order, the current row stays at the same height of the screen.
void TGrid::KeepPlace()
{
    if (!isVisible() || !currentIndex().isValid())
        return;
    const int Row = currentIndex().row(), Height = verticalHeader()->defaultSectionSize();
    if (DataSet()->HasMore())
        FReadFailed = !Guarded([&] { DataSet()->Fetch(Row + viewport()->height() / Height + 2); });
    updateGeometries();
    verticalScrollBar()->setValue(Row * Height - FPlace);
}

void TGrid::currentChanged(const QModelIndex& Current, const QModelIndex& Previous)
{
    QTableView::currentChanged(Current, Previous);
    if (Current.isValid())
        FColumn = Current.column();
    if (Current.isValid() && !MoveTo(Current.row()))
        QMetaObject::invokeMethod(this, &TGrid::ShowCurrent, Qt::QueuedConnection);
}

QModelIndex TGrid::moveCursor(CursorAction Action, Qt::KeyboardModifiers Modifiers)
{
    if (!FModel->IsFollowing())
        return currentIndex();
    ReadAhead();
    const bool ToEnd = Action == MoveHome || Action == MoveEnd;
    if (ToEnd && !IsEditable())
        Modifiers |= Qt::ControlModifier;
    if (Action == MoveEnd && Modifiers & Qt::ControlModifier)
        Guarded([this] { DataSet()->RowCount(); });
    QModelIndex To = QTableView::moveCursor(Action, Modifiers);
    if (ToEnd && !IsEditable())
        To = To.siblingAtColumn(currentIndex().column());
    if (!To.isValid() || !MoveTo(To.row()))
        return currentIndex();
    return FModel->index(DataSet()->Row(), To.column());
}

void TGrid::ReadAhead()
{
    if (!FModel->IsFollowing() || FReadFailed || !DataSet()->HasMore() || DataSet()->IsFiltering())
        return;
    const int Height = verticalHeader()->defaultSectionSize();
    const int Page = viewport()->height() / Height + 1;
    const int Wanted = verticalScrollBar()->value() / Height + 3 * Page;
    const int Known = DataSet()->KnownRows();
    if (Known < Wanted)
        FReadFailed = !Guarded([&] { DataSet()->Fetch(Wanted + Known / 8); });
}

void TGrid::timerEvent(QTimerEvent* Event)
{
    if (Event->timerId() != FReadingAhead.timerId())
        return QTableView::timerEvent(Event);
    FReadingAhead.stop();
    ReadAhead();
}
