#pragma once

#include "Platform/reports/parts/ReportCell.h"

// A column of a list: what it shows, its title and width, and what its totals tell.
//
//     CYR_NAME "Наименование"                     takes the room that the others leave
//     PRICE "Цени|Продажна" 22 0.00               titles with a common beginning share a cell
//     "{QUANTITY * PRICE}" "Стойност" 25 sum      or avg, min, max, count
//     TOTAL "Сума" 24 sum(KEPT)                   adds up another field than it shows
//     IS_TAXED "Данъчна" 10 turned when Flag1
struct TReportColumn {
    explicit TReportColumn(TLayoutLine& Line);

    TReportText Content;
    TReportText Title;
    qreal Width = 0; // in millimetres; 0: the room that is left
    TReportStyle Style;
    bool IsTitleTurned = false;
    bool HasTotal = false;
    TReportText Total;
    TReportCondition When;

    // The side on which the column's texts stand: numbers on the right, unless the layout says otherwise.
    Qt::Alignment Side(TReportScope& Scope) const;
};
