#include "Src/sale/list/MarkedSales.h"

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

std::vector<TMemTable::TRecord> MarkedRows(const TMemTable& Rows)
{
    auto Result = Rows.Rows();
    std::erase_if(Result, [](const auto& Row) { return Row["IS_MARKED"] != "T"; });
    return Result;
}

void SetMark(TMemTable& Rows, bool Marked)
{
    if (Rows.IsEmpty())
        return;
    Rows.Edit();
    Rows["IS_MARKED"] = Marked ? "T" : "F";
    Rows.Post();
}

void SetAllMarks(TMemTable& Rows, bool Marked)
{
    Rows.ChangeShown([&] { SetMark(Rows, Marked); });
}
