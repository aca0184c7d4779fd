#include "Src/sale/list/MarkedSales.h"

#include "Platform/data/MemTable.h"
#include "Platform/grid/Grid.h"

TMemTable* ShowMarkableRows(TGrid& Grid, TDataSet& Rows, const std::function<void()>& Changed)
{
    auto* Table = new TMemTable(Rows.FieldDefs(), &Grid);
    Table->Open();
    Table->CopyFrom(Rows);
    Table->First();
    Grid.SetDataSet(Table);
    Grid.setContextMenuPolicy(Qt::ActionsContextMenu);
    QObject::connect(Table, &TDataSet::FieldChanged, &Grid, [Table, Changed] {
        if (!Table->IsHeldStill())
            Changed();
    });
    return Table;
}

bool IsMarked(const TDataSet& Rows, int Row)
{
    return Rows.Value(Row, "IS_MARKED") == "T";
}

void SetMark(TDataSet& Rows, bool Marked)
{
    if (Rows.IsEmpty())
        return;
    Rows.Edit();
    Rows["IS_MARKED"] = Marked ? "T" : "F";
    Rows.Post();
}

void SetAllMarks(TDataSet& Rows, bool Marked)
{
    const THeldStill Still(Rows);
    const TDataSet::TBookmark Current = Rows.Bookmark();
    while (Rows.Locate("IS_MARKED", Marked ? "F" : "T")) // a row may move when it is posted
        SetMark(Rows, Marked);
    Rows.GoTo(Current);
}
