#include "Platform/reports/parts/ReportCell.h"

#include "Platform/reports/Barcode.h"

#include <cmath>
#include <numbers>

bool TReportStyle::Read(TLayoutLine& Line)
{
    if (Line.Take("bold"))
        Bold = true;
    else if (Line.Take("italic"))
        Italic = true;
    else if (Line.Take("struck"))
        Struck = true;
    else if (Line.Take("small"))
        Scale = 0.85F;
    else if (Line.Take("large"))
        Scale = 1.25F;
    else if (Line.Take("heading"))
        Scale = 1.6F, Bold = true, Side = Qt::AlignHCenter;
    else if (Line.Take("grey"))
        Colour = qRgb(110, 110, 110);
    else if (Line.Take("left"))
        Side = Qt::AlignLeft;
    else if (Line.Take("right"))
        Side = Qt::AlignRight;
    else if (Line.Take("center"))
        Side = Qt::AlignHCenter;
    else if (Line.Take("size"))
        Size = static_cast<float>(Line.NeedNumber("големината на буквите"));
    else if (Line.Take("turned"))
        Angle = static_cast<int>(Line.NeedNumber("ъгълът в градуси")) % 360;
    else if (Line.Take("spaced"))
        Spacing = Line.NeedNumber("разстоянието между буквите");
    else
        return false;
    return true;
}

TLetters TReportStyle::Letters(const TLetters& Usual) const
{
    return {(Size > 0 ? Size : Usual.Size) * Scale, Bold || Usual.Bold, Italic || Usual.Italic, Struck};
}

void TReportStyle::Add(const TReportStyle& More)
{
    Size = More.Size > 0 ? More.Size : Size;
    Scale *= More.Scale;
    Bold = Bold || More.Bold;
    Italic = Italic || More.Italic;
    Struck = Struck || More.Struck;
    if (More.Colour != TReportStyle().Colour)
        Colour = More.Colour;
}

TReportCell TReportCell::Read(TLayoutLine& Line)
{
    TReportCell Cell;
    if (Line.Take("barcode")) {
        if (Line.Take("ean13"))
            Cell.Kind = Ean13;
        else if (Line.Take("code128"))
            Cell.Kind = Code128;
        else
            Line.Fail("след „barcode“ се очаква ean13 или code128.");
    } else if (Line.Take("picture")) {
        Cell.Kind = Picture;
    }
    Cell.Content = TReportText(Line.NeedText("съдържанието"));
    if (const auto Size = Line.TakeSize())
        Cell.Size = *Size;
    else if (Cell.Kind != Text)
        Line.Fail("липсва размерът в милиметри, например 40x15.");
    else
        Cell.Size = {Line.TakeNumber().value_or(0), 0};
    while (Cell.Style.Read(Line))
        ;
    return Cell;
}

namespace {

// The size of the smallest upright frame around a turned text.
QSizeF TurnedSize(QSizeF Size, int Angle)
{
    const qreal Turn = Angle * std::numbers::pi / 180;
    const qreal Sin = std::abs(std::sin(Turn)), Cos = std::abs(std::cos(Turn));
    return {Size.width() * Cos + Size.height() * Sin, Size.width() * Sin + Size.height() * Cos};
}

// Each letter in the middle of its box.
qreal PrintSpaced(TPageBlock& Block, QPointF At, const QString& Text, TReportStyle Style,
                  const TReportFlow& Flow)
{
    const qreal Box = std::exchange(Style.Spacing, 0);
    Style.Side = Qt::AlignHCenter;
    qreal Height = 0;
    for (const QChar Letter : Text) {
        Height = qMax(Height, PrintText(Block, At, Box, {Letter, {}, {}}, Style, Flow));
        At.rx() += Box;
    }
    return Height;
}

QImage PictureOf(const QVariant& Value)
{
    if (Value.typeId() == QMetaType::QImage)
        return Value.value<QImage>();
    return QImage::fromData(Value.toByteArray());
}

} // namespace

qreal PrintText(TPageBlock& Block, QPointF At, qreal Width, const TReportText::TPrinted& Text,
                const TReportStyle& Style, const TReportFlow& Flow)
{
    if (Text.Text.isEmpty())
        return 0;
    if (Style.Spacing > 0 && !Flow.Font.IsOnRaster())
        return PrintSpaced(Block, At, Text.Text, Style, Flow);
    TLetters Letters = Style.Letters(Flow.Letters);
    const bool IsTurned = Style.Angle != 0 && !Flow.Font.IsOnRaster();
    const QString Lines = IsTurned ? Text.Text : Flow.Font.Wrap(Text.Text, Letters, Width);
    QSizeF Size(Width, static_cast<qreal>(Lines.count('\n') + 1) * Flow.Font.LineHeight(Letters));
    if (IsTurned) {
        Size.setWidth(0);
        for (const QStringView Line : QStringView(Lines).split('\n'))
            Size.setWidth(qMax(Size.width(), Flow.Font.Width(Line, Letters)));
        Size = TurnedSize(Size, Style.Angle);
        const Qt::Alignment Side = Style.Side.value_or(Qt::AlignLeft);
        if (Side & Qt::AlignRight)
            At.rx() += Width - Size.width();
        else if (Side & Qt::AlignHCenter)
            At.rx() += (Width - Size.width()) / 2;
    }
    Block.Texts.push_back({QRectF(At, Size), Lines, Letters, Style.Side.value_or(Qt::AlignLeft), Style.Colour,
                           IsTurned ? Style.Angle : 0, Text.Value, Text.Mask});
    return Size.height();
}

qreal TReportCell::Print(TPageBlock& Block, QPointF At, qreal Width, TReportFlow& Flow) const
{
    const TReportText::TPrinted Printed = Content.Print(Flow.Scope);
    if (Kind == Text)
        return PrintText(Block, At, Width, Printed, Style, Flow);
    if (Printed.Text.isEmpty() && Kind != Picture)
        return 0;
    const Qt::Alignment Side = Style.Side.value_or(Qt::AlignLeft);
    const qreal Rest = qMax(Width - Size.width(), 0.0);
    At.rx() += Side & Qt::AlignRight ? Rest : Side & Qt::AlignHCenter ? Rest / 2 : 0;
    const QRectF Place(At, Size);
    if (Kind != Picture) {
        TBars Bars = Kind == Ean13 ? Ean13Bars(Printed.Text) : TBars();
        PrintBarcode(Block, Place, Bars.empty() ? Code128Bars(Printed.Text) : Bars, Printed.Text, Flow.Font);
    } else if (const QImage Image = PictureOf(Printed.Value); !Image.isNull()) {
        QRectF Fitting(QPointF(), QSizeF(Image.size()).scaled(Size, Qt::KeepAspectRatio));
        Fitting.moveCenter(Place.center());
        Block.Pictures.push_back({Fitting, Image});
    }
    return Size.height();
}

void PrintRule(TPageBlock& Block, qreal Width, QRgb Colour, const TReportFont& Font)
{
    if (!Font.IsOnRaster()) {
        Block.Shapes.push_back({TPageShape::Line, {0, Block.Height, Width, 0}, Colour});
        return;
    }
    const QString Dashes(static_cast<qsizetype>(Width / TReportFont::SignWidth), '-');
    Block.Texts.push_back({{0, Block.Height, Width, TReportFont::SignHeight}, Dashes});
    Block.Height += TReportFont::SignHeight;
}

std::vector<qreal> ShareWidths(const std::vector<qreal>& Widths, qreal Room)
{
    qreal Given = 0;
    int Open = 0;
    for (const qreal Width : Widths) {
        Given += Width;
        Open += Width <= 0;
    }
    const qreal Least = Room / (3 * static_cast<qreal>(Widths.size())); // for a column without a width
    const qreal Share = Open > 0 ? qMax((Room - Given) / Open, Least) : 0;
    const qreal Scale = Room / (Given + Share * Open);
    std::vector<qreal> Lefts{0};
    for (const qreal Width : Widths)
        Lefts.push_back(Lefts.back() + (Width > 0 ? Width : Share) * Scale);
    return Lefts;
}
