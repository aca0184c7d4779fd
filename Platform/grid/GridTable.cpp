#include "Platform/grid/GridTable.h"

#include "Platform/grid/Grid.h"
#include "Platform/grid/GridModel.h"
#include "Platform/grid/KeptSelection.h"

#include <QHeaderView>

#include <numeric>

TGridTable::TGridTable(const TGrid& Grid, EPart Part)
    : FGrid(Grid), FModel(static_cast<const TGridModel*>(Grid.model()))
{
    const bool IsPlace = Grid.Select() == TGrid::ESelect::Cells
                             ? Grid.selectionModel()->selectedIndexes().size() <= 1
                             : Grid.SelectedRows().size() <= 1 || IsSelectionOld(Grid);
    if (Part == SelectionOrAll)
        Part = IsPlace ? Everything : Selection;
    if (Part == Everything) {
        FRows.resize(Grid.DataSet() ? Grid.DataSet()->RowCount() : 0);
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
        FColumns.push_back({Column.Title, Column.Mask,
                            Part == Everything ? Grid.FooterCell(Index).Text : QString(),
                            FModel->Alignment(Index), Header->sectionSize(Index), Index});
    }
}

void TGridTable::LeaveOutEmptyColumns()
{
    const auto IsEmpty = [this](int Column) {
        for (int Row = 0; Row < RowCount(); ++Row)
            if (!Text(Row, Column).isEmpty() ||
                !FGrid.Cell(FRows[Row], FColumns[Column].Index).Picture.isNull())
                return false;
        return FColumns[Column].Footer.isEmpty();
    };
    std::vector<TColumn> Filled;
    for (int Column = 0; Column < ColumnCount(); ++Column)
        if (!IsEmpty(Column))
            Filled.push_back(FColumns[Column]);
    if (!Filled.empty())
        FColumns = std::move(Filled);
}

QString TGridTable::Text(int Row, int Column) const
{
    const int Index = FColumns[Column].Index;
    if (FModel->IsCheckBox(Index))
        return FModel->IsChecked(FRows[Row], Index) ? "Да" : "Не";
    if (!FGrid.OnCell || !FModel->Column(Index).Pictures.empty())
        return FModel->Text(FRows[Row], Index);
    return FGrid.Cell(FRows[Row], Index).Text;
}

QVariant TGridTable::Value(int Row, int Column, const QString& Shown) const
{
    const int Index = FColumns[Column].Index;
    const bool IsOther = FModel->IsCheckBox(Index) || !FModel->Column(Index).PickList.empty() ||
                         (FGrid.OnCell && Shown != FModel->Text(FRows[Row], Index));
    return IsOther ? QVariant(Shown) : FModel->Value(FRows[Row], Index);
}

std::vector<TTitleCell> TGridTable::Titles() const
{
    QStringList Titles;
    for (const TColumn& Column : FColumns)
        Titles += Column.Title;
    return ArrangeTitles(Titles);
}

bool TGridTable::HasFooter() const
{
    return std::any_of(FColumns.begin(), FColumns.end(),
                       [](const TColumn& Column) { return !Column.Footer.isEmpty(); });
}

TTextTable TGridTable::ToTextTable() const
{
    TTextTable Table;
    for (const TColumn& Column : FColumns)
        Table.Widths.push_back(Column.Width);
    for (const TTitleCell& Title : Titles()) {
        Table.Titles.resize(static_cast<size_t>(Title.Level) + 1);
        Table.Titles.back().push_back({.Column = Title.First,
                                       .Columns = Title.Columns,
                                       .Rows = Title.Levels,
                                       .Text = Title.Text,
                                       .Alignment = Qt::AlignHCenter});
    }
    const auto Row = [this](const auto& Cell) {
        TTableRow Row;
        for (int Column = 0; Column < ColumnCount(); ++Column) {
            Row.push_back(Cell(Column));
            Row.back().Column = Column;
            Row.back().Alignment = FColumns[Column].Alignment;
        }
        return Row;
    };
    Table.RowCount = RowCount();
    Table.Row = [this, Row](int At) {
        return Row([&](int Column) {
            const QString Shown = Text(At, Column);
            return TTableCell{
                .Text = Shown, .Value = Value(At, Column, Shown), .Mask = FColumns[Column].Mask};
        });
    };
    if (HasFooter())
        Table.Footer = Row([&](int Column) {
            const TGridColumn& Of = FModel->Column(FColumns[Column].Index);
            const QString Mask = Of.Footer.Text.isEmpty() ? Of.Mask : Of.Footer.Text;
            const QVariant Value = Of.Footer.Kind == TColumnFooter::EKind::Sum
                                       ? FModel->SumOf(FColumns[Column].Index)
                                   : Of.Footer.Kind == TColumnFooter::EKind::Handler ? Of.Footer.Handler()
                                                                                     : QVariant();
            const TGridColumn Footer(Of.Field, {}, 0, Mask);
            const bool IsShown = // false where OnFooterCell has changed the text
                Footer.TextOf(Value, FModel->FieldType(FColumns[Column].Index)) == FColumns[Column].Footer;
            return TTableCell{
                .Text = FColumns[Column].Footer, .Value = IsShown ? Value : QVariant(), .Mask = Mask};
        });
    return Table;
}
