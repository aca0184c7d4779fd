#pragma once

#include "Platform/tables/TextTable.h"
#include "Platform/tables/Titles.h"

#include <QVariant>

#include <vector>

class TGrid;
class TGridModel;

// What a grid shows, as a table of texts and values: the visible columns in their order, all rows or the
// selected part. Copies, exports and printing are made of it.
class TGridTable {
public:
    enum EPart {
        Selection,
        SelectionOrAll, // one row or cell is just the place of the cursor: then everything is meant
        Everything
    };
    TGridTable(const TGrid& Grid, EPart Part);

    struct TColumn {
        QString Title; // "Цени|Продажна"
        QString Mask;
        QString Footer;
        Qt::Alignment Alignment;
        int Width; // in pixels of the screen
        int Index; // in the grid
    };

    const std::vector<TColumn>& Columns() const { return FColumns; }
    void LeaveOutEmptyColumns();
    std::vector<TTitleCell> Titles() const;
    bool HasFooter() const;
    int ColumnCount() const { return static_cast<int>(FColumns.size()); }
    int RowCount() const { return static_cast<int>(FRows.size()); }
    int GridRow(int Row) const { return FRows[Row]; }
    QString Text(int Row, int Column) const;

    TTextTable ToTextTable() const; // asks this object for its rows, and may not outlive it

private:
    // The field's value, unless the grid shows something else in its place.
    QVariant Value(int Row, int Column, const QString& Shown) const;

    const TGrid& FGrid;
    const TGridModel* FModel;
    std::vector<TColumn> FColumns;
    std::vector<int> FRows;
};
