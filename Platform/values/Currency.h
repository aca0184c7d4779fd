#pragma once

#include <QMetaType>
#include <QString>
#include <QVariant>

#include <compare>

// Money: a 64-bit count of ten-thousandths. Sums are exact; a product, a quotient and a value that comes from
// floating point are rounded to four decimals, ties to the even digit.
class Currency {
public:
    constexpr Currency() = default;
    constexpr Currency(int Whole) : FUnits(Whole * Scale) {}
    constexpr Currency(qint64 Whole) : FUnits(Whole * Scale) {}
    explicit Currency(double Value);

    static constexpr Currency FromUnits(qint64 Units)
    {
        Currency Result;
        Result.FUnits = Units;
        return Result;
    }

    // Reads digits with a point or a comma as decimal sign; spaces around them don't matter.
    static Currency FromString(const QString& Text, bool* Ok = nullptr);

    constexpr qint64 Units() const { return FUnits; }
    constexpr double ToDouble() const { return static_cast<double>(FUnits) / Scale; }
    constexpr bool IsZero() const { return FUnits == 0; }

    // The shortest form with a point, whatever the locale: "12.5". For display there is FormatFloat.
    QString ToString() const;

    operator QVariant() const { return QVariant::fromValue(*this); }

    constexpr Currency operator-() const { return FromUnits(-FUnits); }
    constexpr Currency& operator+=(Currency Other) { return FUnits += Other.FUnits, *this; }
    constexpr Currency& operator-=(Currency Other) { return FUnits -= Other.FUnits, *this; }
    friend constexpr Currency operator+(Currency A, Currency B) { return A += B; }
    friend constexpr Currency operator-(Currency A, Currency B) { return A -= B; }
    friend Currency operator*(Currency A, Currency B);
    friend Currency operator*(Currency A, double B) { return Currency(A.ToDouble() * B); }
    friend Currency operator*(double A, Currency B) { return B * A; }
    friend constexpr Currency operator*(Currency A, int B) { return FromUnits(A.FUnits * B); }
    friend constexpr Currency operator*(int A, Currency B) { return B * A; }
    friend Currency operator/(Currency A, Currency B);
    friend Currency operator/(Currency A, int B) { return A / Currency(B); }
    friend Currency operator/(Currency A, double B) { return Currency(A.ToDouble() / B); }
    friend constexpr auto operator<=>(Currency A, Currency B) = default;
    friend constexpr bool operator==(Currency A, Currency B) = default;

private:
    static constexpr qint64 Scale = 10000;
    qint64 FUnits = 0;
};

Q_DECLARE_METATYPE(Currency)
