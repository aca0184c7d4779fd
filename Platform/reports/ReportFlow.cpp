#include "Platform/reports/ReportFlow.h"

namespace {

class TPartsRun : public TReportFlow::TRun {
public:
    explicit TPartsRun(const TReportParts& Parts) : FParts(Parts) {}

    bool Go(TReportFlow& Flow) override
    {
        if (FAt == FParts.size())
            return false;
        const TReportPart& Part = *FParts[FAt++];
        if (Part.When.Holds(Flow.Scope))
            Part.Print(Flow);
        return true;
    }

private:
    const TReportParts& FParts;
    size_t FAt = 0;
};

} // namespace

TReportFlow::TReportFlow(const TReportParts& Parts, TReportScope& Scope, const TReportFont& Font,
                         TLetters Letters, QSizeF Room)
    : Scope(Scope), Font(Font), Letters(Letters), Room(Room)
{
    Open(Parts);
}

void TReportFlow::Open(const TReportParts& Parts)
{
    Open(std::make_unique<TPartsRun>(Parts));
}

TPageBlockPtr TReportFlow::Next()
{
    while (FReady.empty() && !FRuns.empty())
        if (!FRuns.back()->Go(*this))
            FRuns.pop_back();
    if (FReady.empty())
        return {};
    TPageBlockPtr Block = std::move(FReady.front());
    FReady.pop_front();
    if (std::exchange(FStartsPage, false)) {
        auto First = std::make_shared<TPageBlock>(*Block);
        First->StartsPage = true;
        First->StartsCount = std::exchange(FStartsCount, false);
        return First;
    }
    return Block;
}

TPageBlock TReportFlow::Whole(const TReportParts& Parts, qreal Width)
{
    TReportFlow Inner(Parts, Scope, Font, Letters, {Width, Room.height()});
    TPageBlock Result;
    while (const TPageBlockPtr Block = Inner.Next())
        Result.Add(*Block, {0, Result.Height});
    return Result;
}
