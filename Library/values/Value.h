#pragma once

#include "Platform/values/Currency.h"

#include <QDateTime>
#include <QVariant>

#include <compare>

// One value as expressions, filters and sorts handle it: like a variant, but with few kinds, cheap to make
// and quick to compare. Null (the database has nothing here) and unassigned (nobody ever gave a value) are
// kinds of their own; the rest of the program knows only null.
class TValue {
public:
    enum TKind : uchar { Unassigned, Null, Boolean, Integer, Number, Money, Date, Text };

    TValue() = default;
    TValue(bool Value) : FKind(Boolean), FInteger(Value) {}
    TValue(int Value) : FKind(Integer), FInteger(Value) {}
    TValue(qint64 Value) : FKind(Integer), FInteger(Value) {}
    TValue(double Value) : FKind(Number), FNumber(Value) {}
    TValue(Currency Value) : FKind(Money), FInteger(Value.Units()) {}
    TValue(QDate Value) : FKind(Value.isValid() ? Date : Null)
    {
        FInteger = FKind == Date ? Value.toJulianDay() * DayLength : 0;
    }
    TValue(const QDateTime& Value);
    TValue(QString Value) : FKind(Text), FText(std::move(Value)), FLetters(FText) {}
    TValue(const char*) = delete;
    explicit TValue(const QVariant& Value);

    // A text that outlives this value, as that of a record while a filter looks at it. Own ends the loan.
    static TValue Borrowed(const QString& Letters)
    {
        TValue Result(Text);
        Result.FLetters = Letters;
        return Result;
    }
    void Own();

    static TValue OfNull() { return TValue(Null); }

    TKind Kind() const { return FKind; }
    bool IsNull() const { return FKind <= Null; }
    bool IsNumeric() const { return FKind >= Integer && FKind <= Money; }

    // What two values of one kind are compared by: floating
    // numbers by Numeric, texts by Letters, the rest by Ordinal.
    qint64 Ordinal() const { return FInteger; }
    QStringView Letters() const { return FLetters; }

    // What ToNumber gives, for a value that is known to be numeric.
    double Numeric() const
    {
        return FKind == Number  ? FNumber
               : FKind == Money ? Currency::FromUnits(FInteger).ToDouble()
                                : static_cast<double>(FInteger);
    }

    // Conversions fail with EConvertError; a text is read as a user types it. Unassigned counts as zero.
    bool ToBoolean() const { return FKind == Boolean ? FInteger != 0 : ToNumber() != 0; }
    qint64 ToInteger() const; // the nearest; a half goes to the even number
    int ToInt() const;
    double ToNumber() const;
    Currency ToMoney() const;
    QDateTime ToDate() const;
    QString ToText() const;
    QVariant ToVariant() const;

    // Turns the value into another kind, to compare it with many of that kind. A value that this would change
    // stays as it is.
    TValue As(TKind Kind) const;

    // Numbers by value, texts by their letters; a text beside a number or a date is read as one. Null equals
    // null and compares with nothing else.
    friend std::partial_ordering operator<=>(const TValue& A, const TValue& B)
    {
        if (A.FKind == Number && B.FKind == Number)
            return A.FNumber <=> B.FNumber;
        if (A.FKind == B.FKind && A.FKind != Text)
            return A.FInteger <=> B.FInteger;
        return A.CompareMixed(B);
    }
    friend bool operator==(const TValue& A, const TValue& B)
    {
        return A.FKind == Text && B.FKind == Text ? A.FLetters == B.FLetters : (A <=> B) == 0;
    }

    static constexpr qint64 DayLength = 86'400'000;

private:
    explicit TValue(TKind Kind) : FKind(Kind) {}
    std::partial_ordering CompareMixed(const TValue& Other) const;
    qint64 ToMoment() const;

    TKind FKind = Unassigned;
    union {
        qint64 FInteger = 0; // also the truth, units of money, milliseconds of a date
        double FNumber;
    };
    QString FText;        // empty for a borrowed one
    QStringView FLetters; // of a text, whoever owns it
};

// A variant that holds "unassigned"; QVariant() is null.
QVariant Unassigned();
bool IsUnassigned(const QVariant& Value);
