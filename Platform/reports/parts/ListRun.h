#pragma once

#include "Platform/reports/parts/ListPart.h"
#include "Platform/reports/ReportTable.h"

// A list on its way to paper, row by row. Without a data set only the titles are printed.
class TListRun : public TReportFlow::TRun {
public:
    TListRun(const TListPart& Part, TReportFlow& Flow);
    bool Go(TReportFlow& Flow) override;

private:
    struct TRange {
        int From = 0, To = 0;
    };

    bool HasRow(int Row) const;
    QString Key(size_t Group, int Row);
    TRange RangeOf(size_t Group, int Row); // the rows that belong together from this one on
    void OpenGroups(TReportFlow& Flow, size_t From);
    void CloseGroups(TReportFlow& Flow, size_t From);

    bool IsSum(int Row); // whether a row of the data adds up those above it
    TReportText::TPrinted Content(size_t Column) const;
    TPageBlock Row(TReportFlow& Flow) const;
    TPageBlock GroupHead(const TReportFlow& Flow, const QString& Text, size_t Level) const;
    void GiveTotals(TReportFlow& Flow, const TReportText& Label, TRange Rows, bool OfAll);

    const TListPart& FPart;
    TReportScope& FScope;
    TReportScope::TRows FRows;
    std::optional<TReportScope::TInside> FInside;
    std::vector<const TReportColumn*> FColumns; // those that are shown
    std::vector<const TListPart::TGroup*> FLevels;
    std::vector<TReportStyle> FStyles; // with the side on which each column's texts stand
    std::optional<TReportTable> FTable;
    std::vector<TRange> FGroups;       // the open ones of the levels
    std::vector<TPageBlockPtr> FAbove; // what a new page begins with: the titles, and one for each open group
    bool FHasTotals = false;
};
