#include "Platform/grid/GridTable.h"

#include "Platform/grid/Grid.h"
#include "Platform/grid/GridModel.h"

#include <QHeaderView>

#include <numeric>

TGridTable::TGridTable(const TGrid& Grid, EPart Part) : FModel(static_cast<const TGridModel*>(Grid.model()))
{
    if (Part == Everything) {
        FRows.resize(Grid.DataSet()->RowCount());
        std::iota(FRows.begin(), FRows.end(), 0);
    } else {
        const QList<int> Selected = Grid.SelectedRows();
        FRows.assign(Selected.begin(), Selected.end());
    }
    const QHeaderView* Header = Grid.horizontalHeader();
    for (int At = 0; At < Header->count(); ++At) {
        const int Index = Header->logicalIndex(At);
        const bool Selected = Part == Everything || Grid.Select() != TGrid::ESelect::Cells ||
                              Grid.selectionModel()->columnIntersectsSelection(Index, {});
        if (Header->isSectionHidden(Index) || !Selected)
            continue;
        const TGridColumn& Column = FModel->Column(Index);
        FColumns.push_back({Column.Title, Column.Mask, Grid.FooterCell(Index).Text, FModel->Alignment(Index),
                            Header->sectionSize(Index), Index});
    }
}

QString TGridTable::Text(int Row, int Column) const
{
    const int Index = FColumns[Column].Index;
    if (FModel->Column(Index).IsCheckBox)
        return FModel->IsChecked(FRows[Row], Index) ? "Да" : "Не";
    return FModel->Text(FRows[Row], Index);
}

QVariant TGridTable::Value(int Row, int Column) const
{
    const int Index = FColumns[Column].Index;
    const TGridColumn& Described = FModel->Column(Index);
    return Described.IsCheckBox || !Described.PickList.empty() ? QVariant(Text(Row, Column))
                                                               : FModel->Value(FRows[Row], Index);
}

QString TGridTable::ToText(QChar Separator) const
{
    QStringList Lines;
    for (int Row = 0; Row < RowCount(); ++Row) {
        QStringList Texts;
        for (int Column = 0; Column < static_cast<int>(FColumns.size()); ++Column)
            Texts += Text(Row, Column);
        Lines += Texts.join(Separator);
    }
    return Lines.join('\n');
}
