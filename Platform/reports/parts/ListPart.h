#pragma once

#include "Platform/reports/parts/ReportColumn.h"

// The rows of a data set as a table whose titles come again on every page:
//
//     list Expenses
//         group TYPE_NAME "Вид разход: {TYPE_NAME}"
//         EXPENSE_DATE "Дата" 22
//         REMARK       "Бележка"
//         AMOUNT       "Сума" 25 sum
//         rows bold when AMOUNT > 1000
//         rows nozeros
//         total "Общо {count} разхода:"
//
// Rows of a group must come one after the other. Sums stand below each group and below the list; a group says
// its own words with a "total" inside it, and begins a page with "newpage". "framed" draws all lines. The
// conditions of columns and groups are asked once, those of "rows" for every row. "rows sums when ..." tells
// which rows of the data add up those above them, and stay on their page; "nozeros" leaves a summed column
// empty where it has nothing, but for its totals.
class TListPart : public TReportPart {
public:
    explicit TListPart(TLayoutLine& Line);
    void Print(TReportFlow& Flow) const override;

private:
    friend class TListRun;

    struct TGroup {
        TReportText Key;
        TReportText Head;
        TReportText Total;
        bool StartsPage = false;
        TReportCondition When;
    };
    struct TRowStyle {
        TReportStyle Style;
        bool AreSums = false;
        TReportCondition When;
    };

    QString FPipeline;
    std::vector<TReportColumn> FColumns;
    std::vector<TGroup> FGroups;
    std::vector<TRowStyle> FRowStyles;
    TReportText FTotal;
    bool FFramed = false;
    bool FHidesZeros = false;
};
