#pragma once

#include "Platform/data/DataSet.h"
#include "Platform/grid/GridColumn.h"

#include <QFont>

// One cell on its way to the screen. A handler looks at the values of its row and changes what it likes:
//
//     dgrLots->OnCell = [](TGridCell& Cell) {
//         if (Cell["IS_BLOCKED"] == "T")
//             Cell.Colour = Qt::red;
//         if (Cell.Is("QUANTITY"))
//             Cell.Font.setBold(true);
//     };
struct TGridCell {
    const TGridColumn& Column;
    const TDataSet* DataSet;
    int Row; // -1 in the footer

    QString Text;
    QFont Font;
    QColor Colour;     // of the text; invalid: as usual
    QColor Background; // likewise
    QIcon Picture;
    Qt::Alignment Alignment;

    bool Is(const QString& Field) const { return Column.Field == Field; }
    QVariant operator[](const QString& Field) const { return DataSet->Value(Row, Field); }
};
