#pragma once

#include "Platform/data/FieldDef.h"

#include <QVariant>

#include <vector>

class TGrid;
class TGridModel;

// What a grid shows, as a table of texts and values: the visible columns in their order, all rows or the
// selected part. Copies, exports and printing are made of it.
class TGridTable {
public:
    enum EPart { Selection, Everything };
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
    int RowCount() const { return static_cast<int>(FRows.size()); }
    QString Text(int Row, int Column) const;
    QVariant Value(int Row, int Column) const; // a number or a date where the text is nothing but that

    QString ToText(QChar Separator) const; // lines without titles

private:
    const TGridModel* FModel;
    std::vector<TColumn> FColumns;
    std::vector<int> FRows;
};
