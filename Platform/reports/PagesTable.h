#pragma once

#include "Platform/reports/ReportPages.h"
#include "Platform/tables/TextTable.h"

// The pages of a report as one table, for files of other programs. Its columns
// are those in which texts begin anywhere on the pages. What comes again on
// every page, as titles and page numbers, is there once or not at all.
class TPagesTable {
public:
    explicit TPagesTable(TReportPages& Pages);

    // The result asks this object for its rows, and may not outlive it.
    TTextTable ToTextTable() const;

private:
    struct TLine { // texts that begin at the same height
        const TPageBlock* Block;
        qreal Top;
        const TPrintedPage* Page;
    };
    TTableRow Row(int Index) const;
    int ColumnAt(qreal Left) const;

    TReportPages& FPages;
    std::vector<TLine> FLines;
    std::vector<qreal> FLefts;
};
