#include "Platform/reports/PagePainter.h"

#include "Platform/values/Inch.h"

#include <QPaintDevice>

#include <algorithm>

TPagePainter::TPagePainter(QPainter& Painter, const TReportPages& Pages, qreal DotsPerMm)
    : FPainter(Painter),
      FPages(Pages),
      FScale(DotsPerMm),
      FZoom(DotsPerMm * MillimetresPerInch / Painter.device()->logicalDpiY())
{
    FFonts.reserve(64); // FUsed points into it
}

void TPagePainter::Paint(const TPrintedPage& Page)
{
    FPage = &Page;
    const auto PaintShapes = [&](const TPageBlock& Block, QPointF At, bool Fills) {
        for (const TPageShape& Shape : Block.Shapes)
            if ((Shape.Kind == TPageShape::Fill) == Fills)
                PaintShape(Shape, At);
    };
    for (const auto& [At, Block] : Page.Blocks)
        PaintShapes(*Block, At, true); // all fills first: they would cover the line of the block above
    for (const auto& [At, Block] : Page.Blocks) {
        PaintShapes(*Block, At, false);
        for (const TPagePicture& Picture : Block->Pictures) {
            const QRectF Place = Picture.Place.translated(At);
            FPainter.drawImage(QRectF(Place.topLeft() * FScale, Place.size() * FScale), Picture.Picture);
        }
        for (const TPageText& Text : Block->Texts)
            if (Text.Angle == 0)
                PaintText(Text, At);
            else
                PaintTurned(Text, At);
    }
}

void TPagePainter::UseFont(const TLetters& Letters)
{
    const auto IsSame = [&](const TKnownFont& Known) {
        return Known.Letters.Size == Letters.Size && Known.Letters.Bold == Letters.Bold &&
               Known.Letters.Italic == Letters.Italic && Known.Letters.Struck == Letters.Struck;
    };
    if (FUsed && IsSame(*FUsed))
        return;
    auto Known = std::find_if(FFonts.begin(), FFonts.end(), IsSame);
    if (Known == FFonts.end()) {
        if (FFonts.size() == FFonts.capacity())
            FFonts.clear();
        FFonts.push_back({Letters, FPages.Font().Font(Letters, FZoom)});
        Known = FFonts.end() - 1;
    }
    FUsed = &*Known;
    FPainter.setFont(Known->Font);
}

void TPagePainter::UsePen(QRgb Colour, qreal Width)
{
    const std::pair Pen(Colour, Width);
    if (FPen != Pen)
        FPainter.setPen(QPen(QColor(Colour), Width));
    FPen = Pen;
}

void TPagePainter::PaintText(const TPageText& Text, QPointF At)
{
    UseFont(Text.Letters);
    UsePen(Text.Colour, 1);
    const TReportFont& Font = FPages.Font();
    const qreal Height = Font.LineHeight(Text.Letters);
    qreal Base = At.y() + Text.Place.top() + Font.Ascent(Text.Letters);
    if (Text.Side & Qt::AlignVCenter)
        Base += (Text.Place.height() - static_cast<qreal>(Text.Text.count('\n') + 1) * Height) / 2;
    const auto PaintLine = [&](const QString& Line) {
        qreal Left = At.x() + Text.Place.left();
        if (Text.Side & (Qt::AlignRight | Qt::AlignHCenter)) {
            const qreal Rest = Text.Place.width() - Font.Width(Line, Text.Letters);
            Left += Text.Side & Qt::AlignRight ? Rest : Rest / 2;
        }
        FPainter.drawText(QPointF(Left, Base) * FScale, Line);
        Base += Height;
    };
    QString Shown = Text.Text;
    if (Shown.contains(PageCountMark))
        Shown.replace(PageCountMark, FPages.CountText(*FPage));
    if (!Shown.contains('\n'))
        return PaintLine(Shown);
    for (const QString& Line : Shown.split('\n'))
        PaintLine(Line);
}

void TPagePainter::PaintTurned(const TPageText& Text, QPointF At)
{
    TPageText Straight = Text;
    Straight.Angle = 0;
    Straight.Side = Qt::AlignHCenter;
    const QSizeF Size(0,
                      static_cast<qreal>(Text.Text.count('\n') + 1) * FPages.Font().LineHeight(Text.Letters));
    Straight.Place = {QPointF(0, -Size.height() / 2), Size};
    FPainter.save();
    FPainter.translate((Text.Place.center() + At) * FScale);
    FPainter.rotate(-Text.Angle);
    PaintText(Straight, {});
    FPainter.restore();
    FUsed = nullptr;
    FPen.reset();
}

void TPagePainter::PaintShape(const TPageShape& Shape, QPointF At)
{
    const QRectF Place(Shape.Place.translated(At).topLeft() * FScale, Shape.Place.size() * FScale);
    if (Shape.Kind == TPageShape::Fill)
        return FPainter.fillRect(Place, QColor(Shape.Colour));
    UsePen(Shape.Colour, qMax(0.15 * FScale, 1.0));
    if (Shape.Kind == TPageShape::Line)
        return FPainter.drawLine(QLineF(Place.topLeft(), Place.bottomRight()));
    FPainter.setBrush(Qt::NoBrush);
    FPainter.drawRect(Place);
}
