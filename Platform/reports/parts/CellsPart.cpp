#include "Platform/reports/parts/ReportCell.h"

#include <algorithm>

namespace {

// Texts beside each other, the plainest part of a layout:
//
//     "Дължима сума:" right "{TOTAL}" 28 right bold
//
// Widths are in millimetres; "framed" draws a frame around each.
class TCellsPart : public TReportPart {
public:
    explicit TCellsPart(TLayoutLine& Line)
    {
        while (!Line.AtEnd())
            if (Line.Take("framed"))
                FFramed = true;
            else
                FCells.push_back(TReportCell::Read(Line));
        Line.CheckNothingInside();
        for (const TReportCell& Cell : FCells)
            FWidths.push_back(Cell.Size.width());
    }

    void Print(TReportFlow& Flow) const override
    {
        const bool HasOpen = std::find(FWidths.begin(), FWidths.end(), 0) != FWidths.end();
        std::vector<qreal> Widths = FWidths;
        if (!HasOpen)
            Widths.push_back(0); // the cells keep their widths
        const std::vector<qreal> Lefts = ShareWidths(Widths, Flow.Room.width());
        const qreal Margin = FFramed ? 1 : 0;
        const qreal Gap = Flow.Font.IsOnRaster() ? 0
                          : FFramed              ? 1
                                                 : 0.4; // none on a raster: it would take a whole line
        TPageBlock Block;
        for (size_t At = 0; At < FCells.size(); ++At)
            Block.Height = qMax(Block.Height, FCells[At].Print(Block, {Lefts[At] + Margin, Gap},
                                                               Lefts[At + 1] - Lefts[At] - Margin - 1,
                                                               Flow)); // the right margin is that of tables
        if (Block.Height == 0) { // an empty text is an empty line, a value that isn't there is none
            if (!FFramed &&
                std::ranges::none_of(FCells, [](const TReportCell& Cell) { return Cell.Content.IsEmpty(); }))
                return;
            Block.Height = Flow.Font.LineHeight(Flow.Letters);
        }
        Block.Height += 2 * Gap;
        for (size_t At = 0; FFramed && At < FCells.size(); ++At)
            Block.Shapes.push_back({TPageShape::Frame,
                                    {Lefts[At], 0, Lefts[At + 1] - Lefts[At], Block.Height},
                                    qRgb(90, 90, 90)});
        Flow.Give(std::move(Block));
    }

private:
    std::vector<TReportCell> FCells;
    std::vector<qreal> FWidths;
    bool FFramed = false;
};

} // namespace

TReportPartPtr ReadCells(TLayoutLine& Line)
{
    if (!Line.IsText() && !Line.Take("text")) {
        TLayoutLine Ahead = Line;
        const QString Word = Ahead.TakeWord().value_or("");
        if (Word != "barcode" && Word != "picture")
            Line.Fail("„" + Word + "“ не е част от бланка.");
    }
    return std::make_unique<TCellsPart>(Line);
}
