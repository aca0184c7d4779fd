#include "Src/nomenclatures/lookups/ScansInCells.h"

#include "Platform/forms/Guard.h"
#include "Platform/grid/Grid.h"

#include <QApplication>
#include <QKeyEvent>

static TGrid* GridAround(QWidget* Control)
{
    while (Control && !qobject_cast<TGrid*>(Control))
        Control = Control->parentWidget();
    return static_cast<TGrid*>(Control);
}

// Names, batches and barcodes may well be scanned.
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

TScansInCells::TScansInCells()
{
    qApp->installEventFilter(this);
}

bool TScansInCells::eventFilter(QObject* Target, QEvent* Event)
{
    QWidget* Focus = QApplication::focusWidget();
    if (Event->type() != QEvent::KeyPress || Target != Focus)
        return false;
    TGrid* Grid = GridAround(Focus);
    if (!Grid || !Grid->IsEditable() || HoldsText(*Grid))
        return false;
    bool IsTaken = true;
    Guarded([&] { IsTaken = FStray.RefuseInCells(static_cast<QKeyEvent&>(*Event), *Grid); });
    return IsTaken;
}
