#include "Platform/reports/ReportFont.h"

#include <QFontMetricsF>

#include <cmath>

namespace {

constexpr qreal Point = MillimetresPerInch / 72;
constexpr int Measured = 1000; // the size in which letters are measured

} // namespace

TReportFont::TReportFont(const QString& Family, bool OnRaster) : FOnRaster(OnRaster)
{
    QStringList Families{"Arial", "Liberation Sans", "DejaVu Sans Condensed"};
    if (!Family.isEmpty())
        Families.prepend(Family);
    for (size_t At = 0; At < FStyles.size(); ++At) {
        TStyle& Style = FStyles[At];
        Style.Font.setFamilies(Families);
        Style.Font.setBold(At & 1);
        Style.Font.setItalic(At & 2);
        Style.Font.setKerning(false);
        Style.Font.setHintingPreference(QFont::PreferNoHinting);
        Style.Font.setPixelSize(Measured);
        const QFontMetricsF Metrics(Style.Font);
        Style.Ascent = static_cast<float>(Metrics.ascent() / Measured);
        Style.Height = static_cast<float>((Metrics.ascent() + Metrics.descent()) / Measured);
        Style.Widths.resize(0x2200);
    }
}

float TReportFont::CharWidth(const TStyle& Style, QChar Char) const
{
    const auto Measure = [&] {
        return static_cast<float>(QFontMetricsF(Style.Font).horizontalAdvance(Char) / Measured);
    };
    if (Char.unicode() >= Style.Widths.size())
        return Measure();
    float& Width = Style.Widths[Char.unicode()];
    if (Width == 0)
        Width = Measure();
    return Width;
}

qreal TReportFont::Width(QStringView Line, const TLetters& Letters) const
{
    if (FOnRaster)
        return static_cast<qreal>(Line.size()) * SignWidth;
    const TStyle& Letter = Style(Letters);
    float Width = 0;
    for (const QChar Char : Line)
        Width += CharWidth(Letter, Char);
    return Width * Letters.Size * Point;
}

qreal TReportFont::LineHeight(const TLetters& Letters) const
{
    return FOnRaster ? SignHeight : Style(Letters).Height * Letters.Size * Point;
}

qreal TReportFont::Ascent(const TLetters& Letters) const
{
    return Style(Letters).Ascent * Letters.Size * Point;
}

QFont TReportFont::Font(const TLetters& Letters, qreal Zoom) const
{
    QFont Font = Style(Letters).Font;
    Font.setPointSizeF(Letters.Size * Zoom);
    Font.setStrikeOut(Letters.Struck);
    return Font;
}

// A dash or slash inside a word, behind which the next line may begin; none of a number or a date.
static bool JoinsWords(QStringView Text, qsizetype At)
{
    if ((Text[At] != '-' && Text[At] != '/') || At == 0 || At + 1 == Text.size())
        return false;
    const QChar Before = Text[At - 1], Behind = Text[At + 1];
    return Before.isLetterOrNumber() && Behind.isLetterOrNumber() && (Before.isLetter() || Behind.isLetter());
}

// "табл. x 30", "сироп 250 мл": what stands before this blank is read with what follows.
static bool BelongsToNext(QStringView Line, qsizetype Blank)
{
    const QStringView Last = Line.left(Blank).mid(Line.left(Blank).lastIndexOf(' ') + 1);
    const QStringView Next = Line.mid(Blank + 1);
    const qsizetype End = Next.indexOf(' ');
    return (Last.size() == 1 && Last[0].isLetter()) ||
           (!Last.isEmpty() && Last.back().isDigit() && !Next.isEmpty() && Next[0].isLetter() &&
            (End < 0 ? Next.size() : End) <= 3);
}

static bool IsAmount(QStringView Text)
{
    return std::ranges::all_of(Text, [](QChar Sign) {
        return Sign.isDigit() || Sign == QChar::Nbsp || Sign == ',' || Sign == '.' || Sign == '-';
    });
}

QString TReportFont::Wrap(const QString& Text, TLetters& Letters, qreal Width) const
{
    if (!Text.contains('\n') && this->Width(Text, Letters) <= Width)
        return Text;
    if (FOnRaster && IsAmount(Text)) // half of a number would be another one
        return QString(Text).remove(QChar::Nbsp);
    if (!FOnRaster) {
        qreal Longest = 0;
        qsizetype Start = 0;
        for (qsizetype At = 0; At <= Text.size(); ++At)
            if (const bool IsInside = At < Text.size() && JoinsWords(Text, At);
                At == Text.size() || Text[At] == ' ' || Text[At] == '\n' || IsInside) {
                Longest =
                    qMax(Longest, this->Width(QStringView(Text).mid(Start, At + IsInside - Start), Letters));
                Start = At + 1;
            }
        if (Longest > Width)
            Letters.Size *= static_cast<float>(qMax(Width / Longest, 2.0 / 3) * 0.999);
    }
    QString Result;
    for (const QStringView Line : QStringView(Text).split('\n'))
        WrapLine(Line, Letters, Width, Result);
    Result.chop(1);
    return Result;
}

// Appends the line, broken where it must, with a sign of the line's end behind each part.
void TReportFont::WrapLine(QStringView Line, const TLetters& Letters, qreal Width, QString& Result) const
{
    while (this->Width(Line, Letters) > Width) {
        qsizetype Fitting = 0, Break = 0, Poor = 0;
        for (qreal Used = 0; Fitting < Line.size(); ++Fitting) {
            Used += this->Width(Line.mid(Fitting, 1), Letters);
            if (Line[Fitting] == ' ')
                (BelongsToNext(Line, Fitting) ? Poor : Break) = Fitting;
            if (Used > Width)
                break;
            if (JoinsWords(Line, Fitting))
                Break = Fitting + 1;
        }
        if (Break == 0)
            Break = Poor > 0 ? Poor : qMax<qsizetype>(Fitting, 1);
        if (Break >= Line.size())
            break;
        Result += Line.left(Break);
        Result += '\n';
        Line = Line.mid(Break);
        while (Line.startsWith(' '))
            Line = Line.mid(1);
    }
    Result += Line;
    Result += '\n';
}
