// Keys and clicks, and who takes them: the search, editing, the clipboard, or the table view itself.
#include "Platform/grid/Grid.h"

#include "Platform/forms/Guard.h"
#include "Platform/grid/GridModel.h"
#include "Platform/grid/GridSearch.h"

#include <QMouseEvent>

std::function<void()> TGrid::ActionFor(const QKeyEvent& Key)
{
    if (!FModel->IsFollowing() || state() == EditingState) // keys that an editor leaves are not for the rows
        return {};
    if (auto Action = FSearch->ActionFor(Key))
        return Action;
    if (auto Action = EditingAction(Key))
        return Action;
    if (Key.matches(QKeySequence::Copy))
        return [this] { Copy(); };
    if (Key.matches(QKeySequence::SelectAll) && Select() != ESelect::Row)
        return [this] { selectAll(); };
    if (Select() == ESelect::Cells && Key.key() == Qt::Key_Space && Key.modifiers() == Qt::ControlModifier)
        return [this] { SelectColumns(); };
    return {};
}

// What the grid takes goes before the window's shortcuts: Ctrl+Enter finds on while the user searches, and
// closes the window otherwise.
bool TGrid::event(QEvent* Event)
{
    if (Event->type() == QEvent::ShortcutOverride && ActionFor(*static_cast<QKeyEvent*>(Event))) {
        Event->accept();
        return true;
    }
    // After two messages the focus comes back to a refused
    // cell that is still open. The next key replaces its text.
    if (Event->type() == QEvent::FocusIn && state() == EditingState)
        if (QWidget* Editor = indexWidget(currentIndex()))
            Editor->setFocus(Qt::TabFocusReason);
    if (Event->type() == QEvent::FontChange)
        FollowFont();
    if (Event->type() == QEvent::Show)
        updateGeometries();
    return QTableView::event(Event);
}

void TGrid::keyPressEvent(QKeyEvent* Event)
{
    const int Key = Event->key();
    const bool LeavesRow =
        Key == Qt::Key_Up || Key == Qt::Key_Down || Key == Qt::Key_PageUp || Key == Qt::Key_PageDown;
    if (LeavesRow && !CommitEntry()) // what is being typed goes into its row first
        return Event->accept();
    if (const auto Action = ActionFor(*Event)) {
        Guarded(Action);
        return Event->accept();
    }
    if (Key != Qt::Key_Control && Key != Qt::Key_Shift && Key != Qt::Key_Alt && Key != Qt::Key_AltGr)
        FSearch->End();
    QTableView::keyPressEvent(Event);
}

void TGrid::mousePressEvent(QMouseEvent* Event)
{
    if (state() == EditingState) // a refused entry has kept its editor
        return;
    FSearch->End();
    const QModelIndex Index = indexAt(Event->pos());
    if (Index.isValid() && (!MoveTo(Index.row()) || DataSet()->Row() != Index.row()))
        return ShowCurrent();
    QTableView::mousePressEvent(Event);
}

void TGrid::mouseDoubleClickEvent(QMouseEvent* Event)
{
    QTableView::mouseDoubleClickEvent(Event);
    if (const QModelIndex Index = indexAt(Event->pos()); Index.isValid() && Event->button() == Qt::LeftButton)
        emit DoubleClicked(FModel->Column(Index.column()).Field);
}
