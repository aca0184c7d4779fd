#include "Platform/reports/ReportFlow.h"

namespace {

constexpr qreal Padding = 2;

// Parts that no page's end divides: in a frame, or "together" without one.
class TBoxPart : public TReportPart {
public:
    TBoxPart(TLayoutLine& Line, bool IsFramed) : FParts(ReadParts(Line.Inner)), FIsFramed(IsFramed) {}

    void Print(TReportFlow& Flow) const override
    {
        const qreal Width = Flow.Room.width();
        if (!FIsFramed)
            return Flow.Give(Flow.Whole(FParts, Width));
        TPageBlock Block;
        Block.Add(Flow.Whole(FParts, Width - 2 * Padding), {Padding, Padding / 2});
        Block.Height += Padding / 2;
        Block.Shapes.push_back({TPageShape::Frame, {0, 0, Width, Block.Height}, qRgb(90, 90, 90)});
        Flow.Give(std::move(Block));
    }

private:
    TReportParts FParts;
    bool FIsFramed;
};

// Its inner parts stand beside each other in columns of the same width; boxes are made equally high.
class TBesidePart : public TReportPart {
public:
    explicit TBesidePart(TLayoutLine& Line)
    {
        if (Line.Inner.empty())
            Line.Fail("под „beside“ се очакват частите, които стоят една до друга.");
        for (TLayoutLine& Column : Line.Inner) {
            std::vector<TLayoutLine> Single{Column};
            FColumns.push_back(ReadParts(Single));
        }
    }

    void Print(TReportFlow& Flow) const override
    {
        const qreal Gap = 4;
        const auto Count = static_cast<qreal>(FColumns.size());
        const qreal Width = (Flow.Room.width() - Gap * (Count - 1)) / Count;
        TPageBlock Block;
        qreal Left = 0;
        for (const TReportParts& Column : FColumns) {
            Block.Add(Flow.Whole(Column, Width), {Left, 0});
            Left += Width + Gap;
        }
        for (TPageShape& Shape : Block.Shapes)
            if (Shape.Kind == TPageShape::Frame && Shape.Place.top() == 0 && Shape.Place.width() == Width)
                Shape.Place.setHeight(Block.Height);
        Flow.Give(std::move(Block));
    }

private:
    std::vector<TReportParts> FColumns;
};

} // namespace

TReportPartPtr ReadBox(TLayoutLine& Line)
{
    return std::make_unique<TBoxPart>(Line, true);
}

TReportPartPtr ReadTogether(TLayoutLine& Line)
{
    return std::make_unique<TBoxPart>(Line, false);
}

TReportPartPtr ReadBeside(TLayoutLine& Line)
{
    return std::make_unique<TBesidePart>(Line);
}
