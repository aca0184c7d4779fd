#pragma once

#include <QString>

#include <memory>

// A whole number of any size, for agreeing on a key with the chain's central service:
//
//     TBigInteger Secret;
//     Secret.AssignRandomDigits(100);
//     Secret.NextLikelyPrime();
//     TBigInteger Public = Base;
//     Public.ModPower(Secret, Modulus);
//
// Operations change the number itself. Every number stands
// alone, so threads may work with their own at the same time.
class TBigInteger {
public:
    TBigInteger(qint64 Value = 0);
    explicit TBigInteger(const QString& Text) : TBigInteger() { AssignText(Text); }
    TBigInteger(const TBigInteger& Other);
    TBigInteger(TBigInteger&&) = default;
    TBigInteger& operator=(TBigInteger Other)
    {
        FNumber.swap(Other.FNumber);
        return *this;
    }

    void Assign(const TBigInteger& Other) { *this = Other; }
    void AssignInt64(qint64 Value) { *this = Value; }
    void AssignZero() { *this = 0; }
    void AssignOne() { *this = 1; }
    void AssignText(const QString& Text); // skips what isn't a digit; a '-' anywhere makes it negative
    void AssignRandomDigits(int Count);   // exactly so many, at least one, from the system's generator

    void Add(const TBigInteger& Other);
    void AddInt64(qint64 Value) { Add(Value); }
    void SubtractInt64(qint64 Value);
    void Multiply(const TBigInteger& Other);
    void Square() { Multiply(*this); }
    void Halve(); // towards zero

    // The quotient is cut towards zero, the remainder has the sign of the dividend. Division by zero raises.
    void DivRem(const TBigInteger& Divisor, TBigInteger& Remainder);
    void DivRemInt64(qint64 Divisor, qint64& Remainder);
    void Modulo(const TBigInteger& Divisor);

    // Exponent 0 gives 1; a negative exponent and a modulus of 0 change nothing.
    void ModPower(const TBigInteger& Exponent, const TBigInteger& Modulus);

    bool IsLikelyPrime() const;
    void NextLikelyPrime(); // the smallest one above

    int Compare(const TBigInteger& Other) const; // -1, 0, 1
    int CompareInt64(qint64 Value) const { return Compare(Value); }
    int CompareMagnitude(const TBigInteger& Other) const;
    bool IsZero() const { return GetSign() == 0; }
    bool IsOdd() const;
    int GetSign() const; // -1, 0, 1

    QString ToDecimalText(bool WithSeparators) const;
    bool ToInt64(qint64& Value) const; // false, the value untouched, for a magnitude above 2^63 - 1

private:
    struct TFree {
        void operator()(struct bignum_st* Number) const;
    };
    std::unique_ptr<struct bignum_st, TFree> FNumber;
};
