#include "Platform/reports/parts/ReportCell.h"

namespace {

// A blank whose parts stand at fixed places, as on preprinted paper: millimetres from the left and from the
// top, then what stands there.
//
//     form 140
//         20 35 "{PatientName}" 80 bold
//         120 10 barcode code128 "{PrescriptionNo}" 50x12
//         20 60 rule 110
//         20 70 frame 110x25
class TFormPart : public TReportPart {
public:
    explicit TFormPart(TLayoutLine& Line) : FHeight(Line.TakeNumber().value_or(0))
    {
        for (TLayoutLine& Item : Line.Inner) {
            TItem Read;
            Read.When = Item.TakeCondition();
            Read.At.setX(Item.NeedNumber("разстоянието отляво"));
            Read.At.setY(Item.NeedNumber("разстоянието отгоре"));
            if (Item.Take("rule"))
                Read.Shape = {TPageShape::Line,
                              {Read.At, QSizeF(Item.NeedNumber("дължината на чертата"), 0)}};
            else if (Item.Take("frame"))
                Read.Shape = {TPageShape::Frame, {Read.At, Item.TakeSize().value_or(QSizeF(10, 10))}};
            else
                Read.Cell = TReportCell::Read(Item);
            Item.CheckTaken();
            Item.CheckNothingInside();
            FItems.push_back(std::move(Read));
        }
    }

    void Print(TReportFlow& Flow) const override
    {
        TPageBlock Block;
        for (const TItem& Item : FItems) {
            if (!Item.When.Holds(Flow.Scope))
                continue;
            const qreal Width = Item.Cell.Size.width();
            if (!Item.Shape.Place.isNull())
                Block.Shapes.push_back(Item.Shape);
            else
                Item.Cell.Print(Block, Item.At, Width > 0 ? Width : Flow.Room.width() - Item.At.x(), Flow);
        }
        Block.Height = FHeight > 0 ? FHeight : Flow.Room.height();
        Flow.Give(std::move(Block));
    }

private:
    struct TItem {
        TReportCondition When;
        QPointF At;
        TReportCell Cell;
        TPageShape Shape{TPageShape::Line, {}};
    };
    std::vector<TItem> FItems;
    qreal FHeight; // 0: a whole page
};

} // namespace

TReportPartPtr ReadForm(TLayoutLine& Line)
{
    return std::make_unique<TFormPart>(Line);
}
