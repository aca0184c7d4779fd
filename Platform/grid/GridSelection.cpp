// What is selected, and its way to the clipboard.
#include "Platform/grid/Grid.h"

#include "Platform/forms/Guard.h"
#include "Platform/grid/Export.h"
#include "Platform/grid/GridModel.h"
#include "Platform/grid/GridTable.h"

#include <QApplication>
#include <QClipboard>

void TGrid::SetSelect(ESelect What)
{
    setSelectionMode(What == ESelect::Row ? SingleSelection : ExtendedSelection);
    setSelectionBehavior(What == ESelect::Cells ? SelectItems : SelectRows);
    clearSelection();
    selectionModel()->select(currentIndex(), selectionCommand(currentIndex()));
}

TGrid::ESelect TGrid::Select() const
{
    return selectionBehavior() == SelectItems   ? ESelect::Cells
           : selectionMode() == SingleSelection ? ESelect::Row
                                                : ESelect::Rows;
}

QList<int> TGrid::SelectedRows() const
{
    QList<int> Rows;
    for (const QItemSelectionRange& Range : selectionModel()->selection())
        for (int Row = Range.top(); Row <= Range.bottom(); ++Row)
            Rows += Row;
    std::sort(Rows.begin(), Rows.end());
    Rows.erase(std::unique(Rows.begin(), Rows.end()), Rows.end());
    return Rows;
}

void TGrid::selectAll()
{
    if (FModel->IsFollowing() && Guarded([this] { DataSet()->RowCount(); }))
        QTableView::selectAll();
}

void TGrid::SelectColumns()
{
    DataSet()->RowCount();
    selectionModel()->select(selectionModel()->selection(),
                             QItemSelectionModel::Select | QItemSelectionModel::Columns);
}

void TGrid::Copy()
{
    QApplication::clipboard()->setText(TabbedText(TGridTable(*this, TGridTable::Selection)));
}
