#include "Platform/values/Decimal.h"
#include "Platform/values/Format.h"

#include <QLocale>

#include <cmath>

namespace {

// One section of a mask, cut into its characters; what stood in quotes is marked as text.
struct TMask {
    struct TPart {
        QChar Char;
        bool IsText;
    };
    std::vector<TPart> Parts;
    int Whole = 0;    // digit places before the decimal sign
    int Decimals = 0; // and after it
    int MinWhole = 0; // so many of them always show a digit
    int MinDecimals = 0;
    bool Thousands = false;
};

std::vector<TMask> ReadMask(const QString& Text)
{
    std::vector<TMask> Masks(1);
    QChar Quote;
    bool AfterPoint = false;
    for (QChar Char : Text) {
        TMask& Mask = Masks.back();
        if (!Quote.isNull()) {
            if (Char == Quote)
                Quote = {};
            else
                Mask.Parts.push_back({Char, true});
        } else if (Char == '"' || Char == '\'') {
            Quote = Char;
        } else if (Char == ';') {
            Masks.emplace_back();
            AfterPoint = false;
        } else if (Char == ',') {
            Mask.Thousands = true;
        } else if (Char == '0' || Char == '#') {
            Mask.Parts.push_back({Char, false});
            ++(AfterPoint ? Mask.Decimals : Mask.Whole);
            if (AfterPoint && Char == '0')
                Mask.MinDecimals = Mask.Decimals;
            else if (!AfterPoint && (Char == '0' || Mask.MinWhole > 0))
                ++Mask.MinWhole;
        } else {
            const bool Point = Char == '.' && !AfterPoint;
            Mask.Parts.push_back({Char, !Point});
            AfterPoint = AfterPoint || Point;
        }
    }
    return Masks;
}

QString Write(const TMask& Mask, const TDecimal& Number)
{
    const QLocale Locale;
    const QByteArray Whole = Number.Whole().rightJustified(Mask.MinWhole, '0');
    const QByteArray Fraction = Number.Fraction().leftJustified(Mask.MinDecimals, '0');
    QString Result;
    qsizetype WholePlaces = Mask.Whole; // still to come
    qsizetype Written = 0;
    qsizetype Decimal = 0;
    bool AfterPoint = false;
    const auto WriteWholeUpTo = [&](qsizetype Rest) {
        for (; Whole.size() - Written > Rest; ++Written) {
            if (Mask.Thousands && Written > 0 && (Whole.size() - Written) % 3 == 0)
                Result += Locale.groupSeparator();
            Result += QChar(Whole[Written]);
        }
    };
    for (const auto& Part : Mask.Parts) {
        if (Part.IsText) {
            Result += Part.Char;
        } else if (Part.Char == '.') {
            WriteWholeUpTo(0);
            AfterPoint = true;
            if (!Fraction.isEmpty())
                Result += Locale.decimalPoint();
        } else if (!AfterPoint) {
            WriteWholeUpTo(--WholePlaces);
        } else if (Decimal < Fraction.size()) {
            Result += QChar(Fraction[Decimal++]);
        }
    }
    return Result;
}

template <typename T>
QString FormatNumber(const QString& Text, T Value)
{
    const TDecimal Number(Value);
    if (Text.isEmpty())
        return QString::fromLatin1(Number.ToText()).replace('.', QLocale().decimalPoint());
    const std::vector<TMask> Masks = ReadMask(Text);
    const auto Rounded = [&](const TMask& Mask) { return TDecimal(Number).Round(Mask.Decimals); };
    const auto Has = [&](size_t Section) { return Masks.size() > Section && !Masks[Section].Parts.empty(); };

    const size_t Signed = Number.IsNegative() && Has(1) ? 1 : 0;
    const TDecimal Shown = Rounded(Masks[Signed]);
    if (Shown.IsZero())
        return Write(Masks[Has(2) ? 2 : 0], Shown);
    return (Shown.IsNegative() && Signed == 0 ? "-" : "") + Write(Masks[Signed], Shown);
}

} // namespace

QString FormatFloat(const QString& Mask, double Value)
{
    return std::isfinite(Value) ? FormatNumber(Mask, Value) : QLocale().toString(Value);
}

QString FormatFloat(const QString& Mask, Currency Value)
{
    return FormatNumber(Mask, Value);
}
