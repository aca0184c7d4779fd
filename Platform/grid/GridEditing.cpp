// Editing in place, through the data set: the first key or F2 begins, Enter and Tab go on to the next cell
// that can be edited, leaving the row or the grid posts it, Esc gives up the cell and then the row. What is
// refused stays open.
#include "Platform/grid/Grid.h"

#include "Platform/forms/Guard.h"
#include "Platform/grid/GridModel.h"
#include "Platform/grid/GridSearch.h"

#include <QApplication>
#include <QHeaderView>
#include <QKeyEvent>
#include <QLineEdit>
#include <QScopedValueRollback>

void TGrid::SetReadOnly(bool Is)
{
    FReadOnly = Is;
}

bool TGrid::IsEditable() const
{
    return !FReadOnly && std::any_of(Columns().begin(), Columns().end(),
                                     [](const TGridColumn& Column) { return Column.IsEditable; });
}

bool TGrid::CanEdit(int Column) const
{
    return !FReadOnly && FModel->IsFollowing() && FModel->Column(Column).IsEditable &&
           FModel->FieldIndex(Column) >= 0 && DataSet()->CanModify();
}

bool TGrid::edit(const QModelIndex& Index, EditTrigger Trigger, QEvent* Event)
{
    const bool IsTicked = Index.isValid() && FModel->IsCheckBox(Index.column()); // without an editor
    const bool Opens = Index.isValid() && state() != EditingState && CanEdit(Index.column()) && !IsTicked &&
                       (Trigger == AllEditTriggers || editTriggers() & Trigger);
    if (Opens && !Guarded([this] { DataSet()->Edit(); }))
        return false;
    FBegun = FBegun || Opens;
    return (Opens || IsTicked || state() == EditingState) && QTableView::edit(Index, Trigger, Event);
}

// Whatever raises on the way is shown, and the editor stays open. While a message is shown the editor loses
// the focus and would hand over its text once more.
void TGrid::TakeEntry(int Column, const std::function<QVariant()>& Entry)
{
    if (FTaking)
        return;
    const QScopedValueRollback Taking(FTaking, true);
    FRefused = !Guarded([&] {
        const QVariant New = Entry();
        const QVariant Old = FModel->Value(DataSet()->Row(), Column);
        if (New == Old && New.isNull() == Old.isNull())
            return;
        DataSet()->Edit(); // the row may have been posted while its cell was open
        FBegun = true;
        DataSet()->SetValue(FModel->FieldIndex(Column), New);
    });
    if (auto* Editor = qobject_cast<QLineEdit*>(indexWidget(currentIndex())); Editor && FRefused)
        Editor->selectAll(); // the next key replaces it
}

void TGrid::closeEditor(QWidget* Editor, QAbstractItemDelegate::EndEditHint Hint)
{
    using TDelegate = QAbstractItemDelegate;
    if (Hint != TDelegate::RevertModelCache && (FTaking || std::exchange(FRefused, false)))
        return Editor->setFocus();
    QTableView::closeEditor(Editor, TDelegate::NoHint);
    if (!FModel->IsFollowing())
        return;
    if (Hint == TDelegate::SubmitModelCache || Hint == TDelegate::EditNextItem)
        EditNext(1);
    else if (Hint == TDelegate::EditPreviousItem)
        EditNext(-1);
    if (state() != EditingState && !FTouched && DataSet()->State() == TDataSet::EState::Edit)
        Guarded([this] { DataSet()->Cancel(); });
}

bool TGrid::CommitEntry()
{
    if (state() != EditingState)
        return true;
    QWidget* Editor = indexWidget(currentIndex());
    commitData(Editor);
    if (FRefused)
        return false;
    closeEditor(Editor, QAbstractItemDelegate::NoHint);
    return true;
}

void TGrid::EditRow()
{
    setFocus();
    const QHeaderView* Header = horizontalHeader();
    for (int At = 0; At < Header->count(); ++At)
        if (const int Column = Header->logicalIndex(At); !isColumnHidden(Column) && CanEdit(Column)) {
            setCurrentIndex(currentIndex().siblingAtColumn(Column));
            edit(currentIndex(), AllEditTriggers, nullptr);
            return;
        }
}

void TGrid::AppendRow()
{
    setFocus();
    InsertRow(true);
    EditRow();
}

// The next cell of the row that can be edited; behind the last one the row is posted.
void TGrid::EditNext(int Step)
{
    const QHeaderView* Header = horizontalHeader();
    for (int At = Header->visualIndex(currentIndex().column()) + Step; At >= 0 && At < Header->count();
         At += Step) {
        const int Column = Header->logicalIndex(At);
        if (isColumnHidden(Column) || !CanEdit(Column))
            continue;
        setCurrentIndex(currentIndex().siblingAtColumn(Column));
        if (!FModel->IsCheckBox(Column))
            edit(currentIndex(), AllEditTriggers, nullptr);
        return;
    }
    if (Step > 0)
        Guarded([this] { FinishRow(); });
}

void TGrid::Toggle(int Column)
{
    const bool WasEditing = DataSet()->IsEditing();
    Guarded([&] {
        const bool Now = !FModel->IsChecked(DataSet()->Row(), Column);
        DataSet()->Edit();
        DataSet()->SetValue(FModel->FieldIndex(Column), FModel->FieldType(Column) == TFieldType::Boolean
                                                            ? QVariant(Now)
                                                        : Now ? "T"
                                                              : "F");
        if (!WasEditing)
            DataSet()->Post();
    });
}

void TGrid::InsertRow(bool AtEnd)
{
    if (DataSet()->State() == TDataSet::EState::Insert && !FTouched)
        return;
    if (AtEnd)
        DataSet()->Append();
    else
        DataSet()->Insert();
    FBegun = true;
    FTouched = false; // defaults alone are no work of the user
}

// Posts the row in work; one that nobody has changed is let go.
void TGrid::FinishRow()
{
    if (DataSet()->IsEditing() && IsEditable() && !FTouched)
        DataSet()->Cancel();
    else
        DataSet()->CheckBrowse();
}

std::function<void()> TGrid::EditingAction(const QKeyEvent& Key)
{
    if (!FModel->IsFollowing() || FReadOnly)
        return {};
    TDataSet& Rows = *DataSet();
    const bool IsEditing = Rows.IsEditing() && IsEditable();
    const bool AtEnd = !Rows.HasMore() && Rows.Row() + 1 >= Rows.KnownRows();
    switch (Key.key()) {
    case Qt::Key_Insert:
        if (MayInsert && Key.modifiers() == Qt::NoModifier)
            return [this] { InsertRow(false); };
        break;
    case Qt::Key_Delete:
        if (MayDelete && !Rows.IsEmpty())
            return [&Rows] { Rows.Delete(); };
        break;
    case Qt::Key_Down:
        if (MayInsert && AtEnd)
            return [this] { InsertRow(true); };
        break;
    case Qt::Key_Escape:
        if (IsEditing)
            return [&Rows] { Rows.Cancel(); };
        break;
    case Qt::Key_Return:
    case Qt::Key_Enter:
    case Qt::Key_Tab:
        if (IsEditing && !(Key.modifiers() & Qt::ControlModifier))
            return [this] { EditNext(1); };
        break;
    case Qt::Key_Backtab:
        if (IsEditing)
            return [this] { EditNext(-1); };
        break;
    default:
        break;
    }
    return {};
}

// Leaving the grid posts the row that was edited in it; a window that opens above doesn't count as leaving.
void TGrid::FocusMoved(QWidget* From, QWidget* To)
{
    if (!From || !isAncestorOf(From) || To == this || isAncestorOf(To))
        return;
    FSearch->End();
    if (FBegun && FModel->IsFollowing() && state() != EditingState && !Guarded([this] { FinishRow(); }))
        setFocus();
}
