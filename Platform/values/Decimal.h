#pragma once

#include "Platform/values/Currency.h"

#include <QByteArray>

// A number as decimal digits, to be rounded and written the way a person does it: halves go away from zero,
// and 2.675 counts as 2.675, not as the binary fraction just below it. A double carries 15 sure digits; what
// arithmetic left behind them never decides a rounding.
class TDecimal {
public:
    explicit TDecimal(double Value);
    explicit TDecimal(Currency Value);

    TDecimal& Round(int Decimals) { return Keep(Decimals, true); }
    TDecimal& Cut(int Decimals) { return Keep(Decimals, false); }

    bool IsZero() const { return FDigits.isEmpty(); }
    bool IsNegative() const { return FNegative && !IsZero(); }

    // The digits on either side of the decimal sign, without the zeros that say nothing: 0.50 has "" and "5".
    QByteArray Whole() const;
    QByteArray Fraction() const;

    // Digits with a point, at least so many decimals: "-12.50".
    QByteArray ToText(int Decimals = 0) const;
    double ToDouble() const { return ToText().toDouble(); }

private:
    TDecimal& Keep(int Decimals, bool Rounding);
    void KeepDigits(int Count, bool Rounding);
    void DropZeros();

    QByteArray FDigits; // begins and ends with another digit than 0; empty for zero
    int FPoint = 0;     // so many digits stand before the decimal sign; may be negative or beyond the digits
    bool FNegative = false;
    bool FExact = false;
};
