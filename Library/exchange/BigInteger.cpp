#include "Library/exchange/BigInteger.h"

#include "Platform/values/Errors.h"

#include <QLocale>

#include <openssl/bn.h>
#include <openssl/crypto.h>

namespace {

using TContext = std::unique_ptr<BN_CTX, decltype(&BN_CTX_free)>;

TContext NewContext()
{
    return TContext(BN_CTX_new(), BN_CTX_free);
}

// The library fails only for want of memory or of random numbers.
void Do(int Succeeded)
{
    if (Succeeded != 1)
        throw EError("Изчислението с големи числа не успя. Опитайте отново.");
}

} // namespace

void TBigInteger::TFree::operator()(BIGNUM* Number) const
{
    BN_clear_free(Number);
}

TBigInteger::TBigInteger(qint64 Value) : FNumber(BN_new())
{
    static_assert(sizeof(BN_ULONG) == sizeof(qint64));
    const quint64 Bits = static_cast<quint64>(Value);
    Do(BN_set_word(FNumber.get(), Value < 0 ? 0 - Bits : Bits));
    BN_set_negative(FNumber.get(), Value < 0);
}

TBigInteger::TBigInteger(const TBigInteger& Other) : FNumber(BN_dup(Other.FNumber.get())) {}

void TBigInteger::AssignText(const QString& Text)
{
    QByteArray Digits = "0";
    for (const QChar Char : Text)
        if (Char >= '0' && Char <= '9')
            Digits += Char.toLatin1();
    if (Text.contains('-'))
        Digits.prepend('-');
    BIGNUM* Number = FNumber.get();
    Do(BN_dec2bn(&Number, Digits.constData()) == Digits.size());
}

void TBigInteger::AssignRandomDigits(int Count)
{
    const TBigInteger Smallest("1" + QString(qMax(Count, 1) - 1, '0'));
    TBigInteger Range = Smallest;
    Range.Multiply(9);
    Do(BN_priv_rand_range(FNumber.get(), Range.FNumber.get()));
    Add(Smallest);
}

void TBigInteger::Add(const TBigInteger& Other)
{
    Do(BN_add(FNumber.get(), FNumber.get(), Other.FNumber.get()));
}

void TBigInteger::SubtractInt64(qint64 Value)
{
    Do(BN_sub(FNumber.get(), FNumber.get(), TBigInteger(Value).FNumber.get()));
}

void TBigInteger::Multiply(const TBigInteger& Other)
{
    Do(BN_mul(FNumber.get(), FNumber.get(), Other.FNumber.get(), NewContext().get()));
}

void TBigInteger::Halve()
{
    Do(BN_rshift1(FNumber.get(), FNumber.get()));
}

void TBigInteger::DivRem(const TBigInteger& Divisor, TBigInteger& Remainder)
{
    if (Divisor.IsZero())
        throw EError("Деление на нула.");
    TBigInteger Quotient, Rest;
    Do(BN_div(Quotient.FNumber.get(), Rest.FNumber.get(), FNumber.get(), Divisor.FNumber.get(),
              NewContext().get()));
    *this = std::move(Quotient);
    Remainder = std::move(Rest);
}

void TBigInteger::DivRemInt64(qint64 Divisor, qint64& Remainder)
{
    TBigInteger Rest;
    DivRem(Divisor, Rest);
    Rest.ToInt64(Remainder);
}

void TBigInteger::Modulo(const TBigInteger& Divisor)
{
    TBigInteger Quotient = *this;
    Quotient.DivRem(Divisor, *this);
}

void TBigInteger::ModPower(const TBigInteger& Exponent, const TBigInteger& Modulus)
{
    if (Exponent.IsZero())
        return AssignOne();
    if (Exponent.GetSign() < 0 || Modulus.IsZero())
        return;
    // The library counts modulo positive numbers only; the sign follows the power, as in Modulo.
    const bool IsNegative = GetSign() < 0 && Exponent.IsOdd();
    TBigInteger Magnitude = *this, Positive = Modulus;
    BN_set_negative(Magnitude.FNumber.get(), 0);
    BN_set_negative(Positive.FNumber.get(), 0);
    Do(BN_mod_exp(FNumber.get(), Magnitude.FNumber.get(), Exponent.FNumber.get(), Positive.FNumber.get(),
                  NewContext().get()));
    BN_set_negative(FNumber.get(), IsNegative);
}

bool TBigInteger::IsLikelyPrime() const
{
    const int Answer = BN_check_prime(FNumber.get(), NewContext().get(), nullptr);
    Do(Answer >= 0);
    return Answer == 1;
}

void TBigInteger::NextLikelyPrime()
{
    if (CompareInt64(2) < 0)
        return AssignInt64(2);
    if (!IsOdd())
        SubtractInt64(1);
    do
        AddInt64(2);
    while (!IsLikelyPrime());
}

int TBigInteger::Compare(const TBigInteger& Other) const
{
    return BN_cmp(FNumber.get(), Other.FNumber.get());
}

int TBigInteger::CompareMagnitude(const TBigInteger& Other) const
{
    return BN_ucmp(FNumber.get(), Other.FNumber.get());
}

bool TBigInteger::IsOdd() const
{
    return BN_is_odd(FNumber.get());
}

int TBigInteger::GetSign() const
{
    return BN_is_zero(FNumber.get()) ? 0 : BN_is_negative(FNumber.get()) ? -1 : 1;
}

QString TBigInteger::ToDecimalText(bool WithSeparators) const
{
    const std::unique_ptr<char, void (*)(char*)> Digits(BN_bn2dec(FNumber.get()),
                                                        [](char* Text) { OPENSSL_free(Text); });
    QString Text = Digits.get();
    if (WithSeparators)
        for (qsizetype At = Text.size() - 3; At > (GetSign() < 0 ? 1 : 0); At -= 3)
            Text.insert(At, QLocale().groupSeparator());
    return Text;
}

bool TBigInteger::ToInt64(qint64& Value) const
{
    if (BN_num_bits(FNumber.get()) > 63)
        return false;
    const qint64 Magnitude = static_cast<qint64>(BN_get_word(FNumber.get()));
    Value = GetSign() < 0 ? -Magnitude : Magnitude;
    return true;
}
