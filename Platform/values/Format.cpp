#include "Platform/values/Format.h"

#include "Platform/values/Decimal.h"
#include "Platform/values/Errors.h"

#include <QLocale>

#include <cmath>

namespace {

struct TPlace {
    int Argument = -1;
    int Width = 0;
    int Precision = -1;
    bool Left = false;
    QChar Letter;
};

[[noreturn]] void Misfit(const QString& Pattern)
{
    throw EAssertion("Format '" + Pattern + "' invalid or incompatible with argument");
}

// Reads what follows a %, up to and with the letter.
TPlace ReadPlace(const QString& Pattern, qsizetype& At)
{
    const auto Next = [&] {
        if (At >= Pattern.size())
            Misfit(Pattern);
        return Pattern[At];
    };
    const auto Number = [&] {
        int Result = 0;
        for (; Next() >= '0' && Next() <= '9' && Result < 10000; ++At)
            Result = Result * 10 + Pattern[At].digitValue();
        return Result;
    };
    TPlace Place;
    const qsizetype Start = At;
    const int Argument = Number();
    if (Next() == ':') {
        Place.Argument = Argument;
        ++At;
    } else {
        At = Start;
    }
    if (Next() == '-') {
        Place.Left = true;
        ++At;
    }
    Place.Width = Number();
    if (Next() == '.') {
        ++At;
        Place.Precision = Number();
    }
    Place.Letter = Next().toLower();
    ++At;
    return Place;
}

QString WholeNumber(const TPlace& Place, const QVariant& Value, const QString& Pattern)
{
    bool Fits = false;
    const qint64 Number = Value.toLongLong(&Fits);
    if (!Fits)
        Misfit(Pattern);
    const bool Wide = Value.typeId() == QMetaType::LongLong || Value.typeId() == QMetaType::ULongLong;
    const bool Negative = Place.Letter == 'd' && Number < 0;
    const quint64 Size = Negative                      ? 0 - static_cast<quint64>(Number)
                         : Wide || Place.Letter == 'd' ? static_cast<quint64>(Number)
                                                       : static_cast<quint32>(Number);
    const QString Digits = QString::number(Size, Place.Letter == 'x' ? 16 : 10).toUpper();
    return (Negative ? "-" : "") + Digits.rightJustified(Place.Precision, '0');
}

QString DecimalNumber(const TPlace& Place, const QVariant& Value, const QString& Pattern)
{
    bool Fits = false;
    const double Number = Value.toDouble(&Fits);
    if (!Fits)
        Misfit(Pattern);
    const QLocale Locale;
    if (Place.Letter == 'g')
        return Locale.toString(Number, 'g', Place.Precision > 0 ? Place.Precision : 15);
    const int Decimals = Place.Precision < 0 ? 2 : Place.Precision;
    const bool Money = Value.metaType() == QMetaType::fromType<Currency>();
    if (Place.Letter == 'm') {
        TDecimal Sum = Money ? TDecimal(Value.value<Currency>()) : TDecimal(Number);
        const double Rounded = Sum.Round(Decimals).ToDouble(); // the locale would put a debt in brackets
        constexpr double Million = 1e6; // from there on the Bulgarian locale groups "1111 123,39"
        const QString Sign = Rounded < 0 ? "-" : "";
        return Sign +
               (std::abs(Rounded) < Million
                    ? Locale.toCurrencyString(std::abs(Rounded), QString(), Decimals)
                    : Locale.toCurrencyString(1.0, QString(), 0)
                          .replace('1', FormatFloat("#,##0." + QString(Decimals, '0'), std::abs(Rounded))));
    }
    const QString Mask = (Place.Letter == 'n' ? "#,##0." : "0.") + QString(Decimals, '0');
    return Money ? FormatFloat(Mask, Value.value<Currency>()) : FormatFloat(Mask, Number);
}

QString Fill(const TPlace& Place, const QVariant& Value, const QString& Pattern)
{
    if (Value.isNull())
        return {};
    switch (Place.Letter.unicode()) {
    case 's':
        return Place.Precision < 0 ? Value.toString() : Value.toString().left(Place.Precision);
    case 'd':
    case 'u':
    case 'x':
        return WholeNumber(Place, Value, Pattern);
    case 'f':
    case 'n':
    case 'm':
    case 'g':
        return DecimalNumber(Place, Value, Pattern);
    default:
        Misfit(Pattern);
    }
}

} // namespace

QString Format(const QString& Pattern, const QVariantList& Values)
{
    QString Result;
    int Argument = 0;
    for (qsizetype At = 0; At < Pattern.size();) {
        const QChar Char = Pattern[At++];
        if (Char != '%') {
            Result += Char;
        } else if (At < Pattern.size() && Pattern[At] == '%') {
            Result += Pattern[At++];
        } else {
            const TPlace Place = ReadPlace(Pattern, At);
            if (Place.Argument >= 0)
                Argument = Place.Argument;
            if (Argument >= Values.size())
                Misfit(Pattern);
            const QString Text = Fill(Place, Values[Argument++], Pattern);
            Result += Place.Left ? Text.leftJustified(Place.Width) : Text.rightJustified(Place.Width);
        }
    }
    return Result;
}

QString FormatValue(const QString& Mask, const QVariant& Value)
{
    if (Value.isNull())
        return {};
    if (Value.metaType() == QMetaType::fromType<Currency>())
        return FormatFloat(Mask, Value.value<Currency>());
    switch (Value.typeId()) {
    case QMetaType::QDate:
        return FormatDateTime(Mask, Value.toDate());
    case QMetaType::QDateTime:
        return FormatDateTime(Mask, Value.toDateTime());
    case QMetaType::Int:
    case QMetaType::UInt:
    case QMetaType::Short:
    case QMetaType::LongLong:
    case QMetaType::ULongLong:
    case QMetaType::Float:
    case QMetaType::Double:
        return FormatFloat(Mask, Value.toDouble());
    default:
        return Value.toString();
    }
}
