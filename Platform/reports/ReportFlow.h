#pragma once

#include "Platform/reports/parts/ReportPart.h"
#include "Platform/reports/ReportFont.h"

#include <deque>

// Goes through the parts of a layout and gives their blocks one at a time, so that the first page is there
// before the last row is read. A part that goes on over many rows opens a run, which is asked for more
// whenever the blocks given so far are used up.
class TReportFlow {
public:
    TReportFlow(const TReportParts& Parts, TReportScope& Scope, const TReportFont& Font, TLetters Letters,
                QSizeF Room);

    TPageBlockPtr Next(); // nullptr at the end

    TReportScope& Scope;
    const TReportFont& Font;
    const TLetters Letters; // what parts print in that ask for nothing else
    const QSizeF Room;      // of a page, or of the frame around

    class TRun {
    public:
        virtual ~TRun() = default;
        virtual bool Go(TReportFlow& Flow) = 0; // false when it is over
    };

    // The parts of a report call these.
    void Give(TPageBlock Block) { Give(std::make_shared<const TPageBlock>(std::move(Block))); }
    void Give(TPageBlockPtr Block) { FReady.push_back(std::move(Block)); }
    void Open(std::unique_ptr<TRun> Run) { FRuns.push_back(std::move(Run)); }
    void Open(const TReportParts& Parts);
    void StartPage() { FStartsPage = true; } // the next block begins it
    void StartDocument() { FStartsPage = FStartsCount = true; }

    // Other parts as one block of that width, with no page's end inside.
    TPageBlock Whole(const TReportParts& Parts, qreal Width);

private:
    std::vector<std::unique_ptr<TRun>> FRuns;
    std::deque<TPageBlockPtr> FReady;
    bool FStartsPage = false, FStartsCount = false;
};
