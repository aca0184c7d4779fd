#include "Platform/grid/KeptSelection.h"

#include "Platform/forms/Action.h"
#include "Platform/forms/Guard.h"
#include "Platform/grid/Grid.h"
#include "Platform/grid/GridModel.h"

namespace {

struct TKeptRows {
    QSet<QString> Keys;
    int Last = 0;
    bool AreOld = false; // selected for an earlier action
};

QString KeyOf(const TDataSet& Rows, int Row)
{
    QStringList Values;
    for (const QString& Field : Rows.KeyFields.split(';', Qt::SkipEmptyParts))
        Values += Rows.Value(Row, Field).toString();
    return Values.join('\n');
}

constexpr char IsOld[] = "IsSelectionOld";

} // namespace

bool IsSelectionOld(const TGrid& Grid)
{
    return Grid.property(IsOld).toBool();
}

void KeepSelection(TGrid& Grid, TGridModel& Model)
{
    const auto Kept = std::make_shared<TKeptRows>();
    QObject::connect(&Model, &TGridModel::ReadingAnew, &Grid, [&Grid, Kept] {
        *Kept = {{}, 0, IsSelectionOld(Grid) || IsAnyActionRunning()};
        const TDataSet& Rows = *Grid.DataSet();
        const QList<int> Selected = Grid.Select() == TGrid::ESelect::Rows && !Rows.KeyFields.isEmpty()
                                        ? Grid.SelectedRows()
                                        : QList<int>();
        if (Selected.size() < 2)
            return;
        Kept->Last = Selected.last();
        for (const int Row : Selected)
            Kept->Keys.insert(KeyOf(Rows, Row));
    });
    QObject::connect(&Model, &TGridModel::RowsReset, &Grid, [&Grid, &Model, Kept] {
        const TKeptRows Before = std::exchange(*Kept, {});
        if (Before.Keys.isEmpty() || !Model.IsFollowing() ||
            !Guarded([&] { Grid.DataSet()->Fetch(Before.Last + 1); }))
            return;
        for (int Row = 0; Row < Model.rowCount(); ++Row)
            if (Before.Keys.contains(KeyOf(*Grid.DataSet(), Row)))
                Grid.selectionModel()->select(Model.index(Row, 0),
                                              QItemSelectionModel::Select | QItemSelectionModel::Rows);
        Grid.setProperty(IsOld, Before.AreOld);
    });
    QObject::connect(Grid.selectionModel(), &QItemSelectionModel::selectionChanged, &Grid,
                     [&Grid] { Grid.setProperty(IsOld, false); });
}
