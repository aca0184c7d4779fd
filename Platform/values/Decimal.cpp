#include "Platform/values/Decimal.h"

#include "Platform/values/Errors.h"

#include <charconv>
#include <cmath>

namespace {

constexpr int SureDigits = 15;

} // namespace

TDecimal::TDecimal(double Value) : FNegative(std::signbit(Value))
{
    Check(std::isfinite(Value), "Not a finite number");
    char Text[40]; // d.ddde+xx
    const auto End =
        std::to_chars(Text, Text + sizeof Text, std::fabs(Value), std::chars_format::scientific).ptr;
    const QByteArray Scientific(Text, End - Text);
    const qsizetype Exponent = Scientific.indexOf('e');
    FDigits = Scientific.left(Exponent).replace(".", "");
    FPoint = Scientific.mid(Exponent + 1).toInt() + 1;
    DropZeros();
}

TDecimal::TDecimal(Currency Value) : FNegative(Value < Currency()), FExact(true)
{
    const quint64 Units = static_cast<quint64>(Value.Units());
    FDigits = QByteArray::number(FNegative ? 0 - Units : Units);
    FPoint = static_cast<int>(FDigits.size()) - 4;
    DropZeros();
}

void TDecimal::DropZeros()
{
    while (FDigits.endsWith('0'))
        FDigits.chop(1);
    while (FDigits.startsWith('0')) {
        FDigits.remove(0, 1);
        --FPoint;
    }
    if (FDigits.isEmpty())
        FPoint = 0;
}

TDecimal& TDecimal::Keep(int Decimals, bool Rounding)
{
    const int Count = FPoint + Decimals;
    if (!FExact && Count < SureDigits)
        KeepDigits(SureDigits, true);
    KeepDigits(FPoint + Decimals, Rounding);
    return *this;
}

void TDecimal::KeepDigits(int Count, bool Rounding)
{
    if (Count >= FDigits.size())
        return;
    const bool Up = Rounding && Count >= 0 && FDigits[Count] >= '5';
    FDigits.truncate(std::max(Count, 0));
    if (Up) {
        qsizetype At = FDigits.size() - 1;
        for (; At >= 0 && FDigits[At] == '9'; --At)
            FDigits[At] = '0';
        if (At >= 0) {
            ++FDigits.data()[At];
        } else {
            FDigits.prepend('1');
            ++FPoint;
        }
    }
    DropZeros();
}

QByteArray TDecimal::Whole() const
{
    return FPoint <= 0 ? QByteArray() : FDigits.left(FPoint).leftJustified(FPoint, '0');
}

QByteArray TDecimal::Fraction() const
{
    return FPoint >= 0 ? FDigits.mid(FPoint) : QByteArray(-FPoint, '0') + FDigits;
}

QByteArray TDecimal::ToText(int Decimals) const
{
    const QByteArray Before = Whole();
    const QByteArray After = Fraction().leftJustified(Decimals, '0');
    return (IsNegative() ? "-" : "") + (Before.isEmpty() ? QByteArray("0") : Before) +
           (After.isEmpty() ? QByteArray() : '.' + After);
}
