#include "Src/nomenclatures/lookups/MisplacedScans.h"

#include "Platform/forms/Guard.h"
#include "Platform/grid/Grid.h"
#include "Platform/reports/ReportPreview.h"
#include "Src/core/users/Session.h"
#include "Src/shared-ui/lists/GridForm.h"

#include <QAbstractButton>
#include <QAbstractSpinBox>
#include <QApplication>
#include <QComboBox>
#include <QKeyEvent>
#include <QLineEdit>

template <typename T>
static T* Around(QWidget* Control) // in its window: the list behind a dialog isn't meant
{
    while (Control && !qobject_cast<T*>(Control))
        Control = Control->isWindow() ? nullptr : Control->parentWidget();
    return static_cast<T*>(Control);
}

// Whether the current cell holds a text, such as a name or a batch, which may well be scanned.
static bool HoldsText(const TGrid& Grid)
{
    const QModelIndex Current = Grid.currentIndex();
    if (!Current.isValid())
        return true;
    const TDataSet& Rows = *Grid.DataSet();
    const int Field = Rows.FieldIndex(Grid.CurrentField());
    return Field < 0 || (Rows.FieldDefs()[Field].Type == TFieldType::String &&
                         !(Grid.Cell(Current.row(), Current.column()).Alignment & Qt::AlignRight));
}

// Whether the field is meant for other things than codes.
// Passwords and the search in a printed page are left alone.
static bool IsForOthers(QWidget* Field)
{
    if (dynamic_cast<const TReportPreview*>(Field->window()))
        return false;
    const auto* Edit = qobject_cast<QLineEdit*>(Field);
    return Edit ? Edit->echoMode() == QLineEdit::Normal && !Edit->isReadOnly() &&
                      !Edit->property(TakesCodes).toBool()
                : qobject_cast<QAbstractSpinBox*>(Field) != nullptr;
}

// A button, a tick or a drop-down list: it keeps the focus after a click, and takes no text.
static bool IsForClicks(QWidget* Control)
{
    const auto* Choice = qobject_cast<QComboBox*>(Control);
    return qobject_cast<QAbstractButton*>(Control) || (Choice && !Choice->isEditable());
}

TMisplacedScans::TMisplacedScans()
{
    qApp->installEventFilter(this);
}

bool TMisplacedScans::eventFilter(QObject* Target, QEvent* Event)
{
    QWidget* Focus = QApplication::focusWidget();
    if (Event->type() != QEvent::KeyPress || Target != Focus)
        return false;
    const auto& Key = static_cast<QKeyEvent&>(*Event);
    // Of a code that a remote desktop has held up only the end comes here. It looks like an article's number.
    const auto OpenInList = [Focus](const QString& Code) {
        auto* List = Around<TGridForm>(Focus);
        return List && Code.size() >= TGridScan::ShortestCode() && List->OpenScanned(Code);
    };
    bool IsTaken = true;
    Guarded([&] {
        TGrid* Grid = Around<TGrid>(Focus);
        if (Grid && Grid->IsEditable())
            IsTaken = !HoldsText(*Grid) && FStray.RefuseInCells(Key, *Grid);
        else if (Focus == Grid || IsForClicks(Focus))
            IsTaken = FStray.Take(Key, Focus, OpenInList);
        else
            IsTaken = !Grid && GetCurrentUserID() > 0 && IsForOthers(Focus) &&
                      FStray.RefuseGoods(Key, Focus, OpenInList);
    });
    return IsTaken;
}
