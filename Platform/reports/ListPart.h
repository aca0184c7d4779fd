#pragma once

#include "Platform/reports/ReportColumn.h"

// The rows of a data set as a table whose titles come again on every page:
//
//     list Expenses
//         group TYPE_NAME "Вид разход: {TYPE_NAME}"
//         EXPENSE_DATE "Дата" 22
//         REMARK       "Бележка"
//         AMOUNT       "Сума" 25 sum
//         total "Общо {count} разхода:"
//
// Rows of a group must come one after the other. Sums stand below each group and below the list; a group says
// its own words with a "total" inside it, and begins a page with "newpage". "framed" draws all lines.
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
    };

    QString FPipeline;
    std::vector<TReportColumn> FColumns;
    std::vector<TGroup> FGroups;
    TReportText FTotal;
    bool FFramed = false;
};
