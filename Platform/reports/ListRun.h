#pragma once

#include "Platform/reports/ListPart.h"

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

    TPageBlockPtr Titles(const TReportFlow& Flow) const;
    TPageBlock Row(TReportFlow& Flow) const;
    void GiveHead(TReportFlow& Flow, const TReportText& Text, size_t Level);
    void GiveTotals(TReportFlow& Flow, const TReportText& Label, TRange Rows, bool OfAll);
    void DrawGrid(TPageBlock& Block) const;
    qreal Left(size_t Column) const { return FLefts[Column] + FPadding; }
    qreal Width(size_t Column) const { return FLefts[Column + 1] - FLefts[Column] - 2 * FPadding; }

    const TListPart& FPart;
    TReportScope& FScope;
    TReportScope::TRows FRows;
    std::optional<TReportScope::TInside> FInside;
    std::vector<const TReportColumn*> FColumns; // those that are shown
    std::vector<TReportStyle> FStyles;          // with the side on which each column's texts stand
    std::vector<qreal> FLefts;
    std::vector<TRange> FGroups; // the open ones
    TPageBlockPtr FTitles;
    qreal FPadding, FGap;
    bool FHasTotals = false;
};
