#include "Platform/values/Currency.h"

#include "Platform/values/Errors.h"

#include <cmath>
#include <limits>

namespace {

// A 128-bit product or dividend, divided with ties to the even digit.
qint64 DivideToEven(__int128 Dividend, __int128 Divisor)
{
    if (Divisor == 0)
        throw EError("Деление на нула.");
    if (Divisor < 0) {
        Dividend = -Dividend;
        Divisor = -Divisor;
    }
    __int128 Quotient = Dividend / Divisor;
    __int128 Rest = Dividend % Divisor;
    if (Rest < 0)
        Rest = -Rest;
    if (Rest * 2 > Divisor || (Rest * 2 == Divisor && Quotient % 2 != 0))
        Quotient += Dividend < 0 ? -1 : 1;
    if (Quotient > std::numeric_limits<qint64>::max() || Quotient < std::numeric_limits<qint64>::min())
        throw EError("Сумата е твърде голяма.");
    return static_cast<qint64>(Quotient);
}

// A variant that holds money converts like a number wherever one is asked for.
const bool ConvertersRegistered = [] {
    QMetaType::registerConverter<Currency, double>([](Currency Value) { return Value.ToDouble(); });
    QMetaType::registerConverter<Currency, qlonglong>(
        [](Currency Value) { return std::llround(Value.ToDouble()); });
    QMetaType::registerConverter<Currency, int>(
        [](Currency Value) { return static_cast<int>(std::llround(Value.ToDouble())); });
    QMetaType::registerConverter<Currency, QString>([](Currency Value) { return Value.ToString(); });
    QMetaType::registerConverter<double, Currency>([](double Value) { return Currency(Value); });
    QMetaType::registerConverter<int, Currency>([](int Value) { return Currency(Value); });
    QMetaType::registerConverter<qlonglong, Currency>([](qlonglong Value) { return Currency(Value); });
    QMetaType::registerConverter<QString, Currency>(
        [](const QString& Text) { return Currency::FromString(Text); });
    return true;
}();

} // namespace

Currency::Currency(double Value)
{
    const double Units = Value * Scale;
    if (!(std::fabs(Units) < 9.2e18))
        throw EError("Сумата е твърде голяма.");
    FUnits = std::llrint(Units);
}

Currency Currency::FromString(const QString& Text, bool* Ok)
{
    QString Digits = Text.trimmed();
    Digits.replace(',', '.');
    const bool Negative = Digits.startsWith('-');
    if (Negative || Digits.startsWith('+'))
        Digits.remove(0, 1);
    const int Point = Digits.indexOf('.');
    const QString Whole = Point < 0 ? Digits : Digits.left(Point);
    const QString Fraction = (Point < 0 ? QString() : Digits.mid(Point + 1));
    bool Valid = !(Whole.isEmpty() && Fraction.isEmpty()) && Whole.size() <= 14;
    for (QChar Digit : Whole + Fraction)
        Valid = Valid && Digit >= '0' && Digit <= '9';
    if (Ok)
        *Ok = Valid;
    if (!Valid)
        return {};
    qint64 Units = Whole.toLongLong() * Scale + Fraction.left(4).leftJustified(4, '0').toLongLong();
    const QString Rest = Fraction.mid(4);
    const QString Half = QString("5").leftJustified(Rest.size(), '0');
    if (Rest > Half || (!Rest.isEmpty() && Rest == Half && Units % 2 != 0))
        ++Units;
    return FromUnits(Negative ? -Units : Units);
}

QString Currency::ToString() const
{
    const quint64 Size = FUnits < 0 ? 0 - static_cast<quint64>(FUnits) : static_cast<quint64>(FUnits);
    QString Result = QString::number(Size / Scale);
    QString Fraction = QString::number(Size % Scale).rightJustified(4, '0');
    while (Fraction.endsWith('0'))
        Fraction.chop(1);
    if (!Fraction.isEmpty())
        Result += '.' + Fraction;
    return FUnits < 0 ? '-' + Result : Result;
}

Currency operator*(Currency A, Currency B)
{
    return Currency::FromUnits(DivideToEven(static_cast<__int128>(A.FUnits) * B.FUnits, Currency::Scale));
}

Currency operator/(Currency A, Currency B)
{
    return Currency::FromUnits(DivideToEven(static_cast<__int128>(A.FUnits) * Currency::Scale, B.FUnits));
}
