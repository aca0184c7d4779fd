#include "Src/nomenclatures/labels/BarcodeLabel.h"

#include "Platform/reports/Barcode.h"
#include "Platform/values/CodePages.h"
#include "Platform/values/Format.h"

#include <QPainter>

namespace {

QString Money(Currency Price)
{
    return FormatFloat("0.00", Price) + " лв.";
}

// Fills the lines with as many whole words as fit. The last line is cut.
QStringList Wrap(const QString& Text, int Letters, int Lines)
{
    QStringList Result;
    for (const QString& Word : Text.simplified().split(' '))
        if (!Result.isEmpty() &&
            (Result.size() == Lines || Result.last().size() + 1 + Word.size() <= Letters))
            Result.last() += ' ' + Word;
        else
            Result += Word;
    for (QString& Line : Result)
        Line.truncate(Letters);
    return Result;
}

} // namespace

TLabelLines::TLabelLines(const TBarcodeLabel& Label)
{
    QStringList Name = Wrap(Label.Name, Letters[TLabelLine::Normal], 2);
    const bool IsWhole = Name.join(' ') == Label.Name.simplified(); // the end has strength and pack size
    if (!IsWhole)
        Name = Wrap(Label.Name, Letters[TLabelLine::Small], 3);
    for (const QString& Line : Name)
        Above.append({Line, IsWhole ? TLabelLine::Normal : TLabelLine::Small});
    if (Label.PromotionPrice > 0) {
        Above.append({"Редовна цена " + Money(Label.Price)});
        Above.append({Money(Label.PromotionPrice), TLabelLine::Large});
    } else
        Above.append({Money(Label.Price), TLabelLine::Large});

    QStringList Facts;
    if (Label.ArticleNo > 0)
        Facts += "Код " + QString::number(Label.ArticleNo);
    if (!Label.NZOKCode.isEmpty())
        Facts += "НЗОК " + Label.NZOKCode +
                 (Label.Reimbursement > 0 ? " " + Money(Label.Reimbursement) : QString());
    if (!Label.Shelf.isEmpty())
        Facts += Label.Shelf;
    if (!Label.ParcelNo.isEmpty())
        Facts += "П. " + Label.ParcelNo;
    if (Label.ExpiryDate.isValid())
        Facts += "Годно до " + Label.ExpiryDate.toString("MM.yyyy");
    if (!Facts.isEmpty())
        for (const QString& Line : Wrap(Facts.join(", "), Letters[TLabelLine::Small], 2))
            Below.append({Line});
}

void PaintLabel(QPainter& Painter, const QRectF& Place, const TBarcodeLabel& Label)
{
    const TLabelLines Lines(Label);
    const qreal Unit = std::min(Place.width() / 50, Place.height() / 30); // a millimetre on common labels
    const qreal Heights[] = {2.6 * Unit, 3.7 * Unit, 6 * Unit}; // by size of letters
    const qreal Margin = 1.5 * Unit;
    QRectF Line = Place.adjusted(Margin, Margin, -Margin, 0);
    const auto Print = [&](const QList<TLabelLine>& Texts, Qt::Alignment Alignment = Qt::AlignLeft) {
        for (const TLabelLine& Text : Texts) {
            Line.setHeight(Heights[Text.Size]);
            QFont Font("Sans Serif");
            Font.setPixelSize(std::max(1, static_cast<int>(Line.height() * 0.8)));
            Font.setBold(Text.Size != TLabelLine::Small);
            const qreal Width = QFontMetricsF(Font, Painter.device()).horizontalAdvance(Text.Text);
            Font.setStretch(std::clamp(static_cast<int>(98 * Line.width() / std::max(Width, 1.0)), 50, 100));
            Painter.setFont(Font);
            Painter.drawText(Line, Alignment | Qt::AlignVCenter, Text.Text);
            Line.translate(0, Line.height());
        }
    };
    Print(Lines.Above);

    TBars Bars = Ean13Bars(Label.Barcode);
    if (Bars.empty())
        Bars = Code128Bars(Label.Barcode);
    const qreal Below = Margin + (static_cast<qreal>(Lines.Below.size()) + 1) * Heights[TLabelLine::Small];
    const qreal Height = Place.bottom() - Below - Line.top();
    const auto Stripes = static_cast<qreal>(Bars.size());
    const qreal Stripe = std::min(0.33 * Unit, Line.width() / (Stripes + 20)); // includes the quiet zones
    const qreal Left = Line.center().x() - Stripes * Stripe / 2;
    for (size_t At = 0; At < Bars.size(); ++At)
        if (Bars[At])
            Painter.fillRect(QRectF(Left + static_cast<qreal>(At) * Stripe, Line.top(), Stripe, Height),
                             Qt::black);
    Line.translate(0, Height);
    Print({{Label.Barcode}}, Qt::AlignHCenter);
    Print(Lines.Below);
}

QByteArray LabelCommands(const TBarcodeLabel& Label)
{
    constexpr int Width = 400, Height = 240, Margin = 12; // dots, 8 to a millimetre
    constexpr int BarsHeight = 56;
    struct TFont {
        int Number, Times, Height;
    };
    constexpr TFont Fonts[] = {{1, 1, 15}, {3, 1, 23}, {4, 2, 50}}; // by size of letters

    QByteArray Commands = "\nN\nq" + QByteArray::number(Width) + "\nQ" + QByteArray::number(Height) + ",24\n";
    int Top = Margin;
    const auto Command = [&](char Letter, const QString& Options, QString Text) {
        Text.replace('\\', "\\\\").replace('"', "\\\"");
        Commands += ToMik(
            QString("%1%2,%3,0,%4,\"%5\"\n").arg(QChar(Letter)).arg(Margin).arg(Top).arg(Options, Text));
    };
    const auto Print = [&](const QList<TLabelLine>& Lines) {
        for (const TLabelLine& Line : Lines) {
            const TFont& Font = Fonts[Line.Size];
            Command('A', QString("%1,%2,%2,N").arg(Font.Number).arg(Font.Times), Line.Text);
            Top += Font.Height;
        }
    };
    const TLabelLines Lines(Label);
    Print(Lines.Above);
    const bool IsEan13 = !Ean13Bars(Label.Barcode).empty();
    Command('B', QString(IsEan13 ? "E30" : "1") + ",2,4," + QString::number(BarsHeight) + ",B",
            IsEan13 ? Label.Barcode.left(12) : Label.Barcode); // the printer adds the check digit
    Top += BarsHeight + 24;
    Print(Lines.Below);
    return Commands + "P" + QByteArray::number(Label.Count) + "\n";
}
