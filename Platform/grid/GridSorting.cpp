// Sorting by a click on a title.
#include "Platform/grid/Grid.h"

#include "Platform/forms/Guard.h"
#include "Platform/grid/GridHeader.h"
#include "Platform/grid/GridModel.h"

#include <QApplication>

bool TGrid::CanSort(int Column) const
{
    return FModel->Column(Column).IsSorted && DataSet() && (OnSort || DataSet()->CanSort());
}

void TGrid::TitleClicked(int Column)
{
    if (!CanSort(Column))
        return;
    const QString& Field = FModel->Column(Column).Field;
    std::vector<TGridHeader::TMark> Marks = FHeader->Marks();
    const bool More = QApplication::keyboardModifiers() & Qt::ControlModifier;
    const auto Mark =
        std::find_if(Marks.begin(), Marks.end(), [&](const auto& Each) { return Each.Field == Field; });
    const bool Descending = Mark != Marks.end() && !Mark->Descending;
    if (!More)
        Marks = {{Field, Descending}};
    else if (Mark != Marks.end())
        Mark->Descending = Descending;
    else
        Marks.push_back({Field, false});
    FHeader->SetMarks(Marks);
    Guarded([this] { Sort(); });
}

void TGrid::SortBy(const QString& Columns)
{
    std::vector<TGridHeader::TMark> Marks;
    for (const QString& Column : Columns.split(';', Qt::SkipEmptyParts)) {
        const bool Descending = Column.endsWith(" desc", Qt::CaseInsensitive);
        Marks.push_back(
            {FModel->Column(ColumnIndex(Descending ? Column.chopped(5) : Column)).Field, Descending});
    }
    FHeader->SetMarks(Marks);
    Sort();
}

QString TGrid::SortedBy() const
{
    QStringList Columns;
    for (const auto& Mark : FHeader->Marks())
        Columns += Mark.Field + (Mark.Descending ? " desc" : "");
    return Columns.join(';');
}

QStringList TGrid::SortExpressions() const
{
    QStringList Columns;
    for (const auto& Mark : FHeader->Marks())
        if (const int Column = FModel->ColumnIndex(Mark.Field); Column >= 0) {
            const QString& Expression = FModel->Column(Column).SortedBy;
            Columns += (Expression.isEmpty() ? Mark.Field : Expression) + (Mark.Descending ? " DESC" : "");
        }
    return Columns;
}

void TGrid::Sort()
{
    if (!DataSet())
        return;
    if (DataSet()->IsOpen())
        DataSet()->CheckBrowse();
    if (OnSort)
        OnSort(SortExpressions().join(", "));
    else if (DataSet()->CanSort())
        DataSet()->SortBy(SortExpressions().join(';'));
}
