// What the user changed about the columns: their order, widths, visibility and sorting, kept as one line of
// text such as "NAME=300;KIND=-;PRICE=80|PRICE desc". Widths are tenths of a digit, so that they hold when
// the font grows; a hidden column has a minus.
#include "Platform/grid/Grid.h"

#include "Platform/forms/PlainTexts.h"
#include "Platform/grid/GridFilter.h"
#include "Platform/grid/GridHeader.h"
#include "Platform/grid/GridModel.h"

#include <QMenu>
#include <QScopedValueRollback>

QString TGrid::SaveLayout() const
{
    const int Digit = fontMetrics().horizontalAdvance('0');
    QStringList Saved;
    for (int At = 0; At < FHeader->count(); ++At) {
        const int Column = FHeader->logicalIndex(At);
        const int Wanted = columnWidth(Column) + FYielded.value(FModel->Column(Column).Field);
        const QString Width = QString::number(qRound(Wanted * 10.0 / Digit));
        Saved += FModel->Column(Column).Field + '=' + (isColumnHidden(Column) ? "-" : Width);
    }
    return Saved.join(';') + '|' + SortedBy();
}

void TGrid::RestoreLayout(const QString& Layout)
{
    const int Digit = fontMetrics().horizontalAdvance('0');
    QScopedValueRollback Arranging(FArranging, true); // arranged once, when all columns are in their places
    QStringList Order;
    for (const QString& Saved : Layout.section('|', 0, 0).split(';', Qt::SkipEmptyParts)) {
        const QString Field = Saved.section('=', 0, 0), Width = Saved.section('=', 1);
        if (!HasColumn(Field) || Order.contains(Field))
            continue;
        Order += Field;
        if (Columns()[ColumnIndex(Field)].IsOptional)
            ChangeColumn(Field, Hidden(Width == "-"));
        if (const int Pixels = qRound(Width.toInt() * Digit / 10.0); Pixels > 0) {
            setColumnWidth(ColumnIndex(Field), Pixels);
            FSized.insert(Field);
            FYielded.remove(Field);
            FFittedTo = 0;
        }
    }
    // A column that is new since then follows the one that it was declared behind.
    for (int Column = 0; Column < FModel->columnCount(); ++Column)
        if (const QString& Field = FModel->Column(Column).Field; !Order.contains(Field))
            Order.insert(Column == 0 ? 0 : Order.indexOf(FModel->Column(Column - 1).Field) + 1, Field);
    for (int At = 0; At < Order.size(); ++At)
        FHeader->moveSection(FHeader->visualIndex(ColumnIndex(Order[At])), At);
    FArranging = false;
    updateGeometries();

    QStringList Sorted;
    for (const QString& Column : Layout.section('|', 1).split(';', Qt::SkipEmptyParts))
        if (HasColumn(Column.section(' ', 0, 0)))
            Sorted += Column;
    if (!Sorted.isEmpty())
        SortBy(Sorted.join(';'));
}

void TGrid::StoreSettings(TSettings& R) const
{
    R.Write(objectName() + ".Columns", SaveLayout());
    if (FFilter->IsKept)
        R.Write(objectName() + ".Filter", FFilter->SaveTexts());
}

void TGrid::RestoreSettings(const TSettings& R)
{
    if (const QString Layout = R.Read(objectName() + ".Columns", QString()); !Layout.isEmpty())
        RestoreLayout(Layout);
    if (FFilter->IsKept)
        FFilter->RestoreTexts(R.Read(objectName() + ".Filter", QString()));
}

void TGrid::FillColumnsMenu(QMenu& Menu)
{
    for (const TGridColumn& Column : Columns()) {
        if (Column.Title.isEmpty() || !Column.IsOptional)
            continue;
        QAction* Item = Menu.addAction(AsCaption(Column.Title).replace('|', " - "));
        Item->setCheckable(true);
        Item->setChecked(!Column.IsHidden);
        Item->setEnabled(Column.IsHidden || FHeader->hiddenSectionCount() + 1 < FHeader->count());
        connect(Item, &QAction::triggered, this,
                [this, Field = Column.Field](bool Checked) { ChangeColumn(Field, Hidden(!Checked)); });
    }
    Menu.addSeparator();
    connect(Menu.addAction("Покажи всички"), &QAction::triggered, this, [this] {
        for (const TGridColumn& Column : Columns())
            if (!Column.Title.isEmpty() && Column.IsOptional)
                ChangeColumn(Column.Field, Hidden(false));
    });
}
