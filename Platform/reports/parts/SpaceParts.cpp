#include "Platform/reports/parts/ReportCell.h"

namespace {

class TSpacePart : public TReportPart {
public:
    explicit TSpacePart(qreal Height) : FHeight(Height) {}
    void Print(TReportFlow& Flow) const override
    {
        TPageBlock Block;
        Block.Height = FHeight;
        Block.KeepWithNext = true; // what is signed, stands with the signature
        Flow.Give(std::move(Block));
    }

private:
    qreal FHeight;
};

class TRulePart : public TReportPart {
public:
    void Print(TReportFlow& Flow) const override
    {
        TPageBlock Block;
        Block.Height = Flow.Font.IsOnRaster() ? 0 : 1;
        PrintRule(Block, Flow.Room.width(), qRgb(90, 90, 90), Flow.Font);
        Block.Height += Flow.Font.IsOnRaster() ? 0 : 1;
        Flow.Give(std::move(Block));
    }
};

class TNewPagePart : public TReportPart {
public:
    void Print(TReportFlow& Flow) const override { Flow.StartPage(); }
};

} // namespace

TReportPartPtr ReadSpace(TLayoutLine& Line)
{
    return std::make_unique<TSpacePart>(Line.NeedNumber("височината в милиметри"));
}

TReportPartPtr ReadRule(TLayoutLine&)
{
    return std::make_unique<TRulePart>();
}

TReportPartPtr ReadNewPage(TLayoutLine&)
{
    return std::make_unique<TNewPagePart>();
}
