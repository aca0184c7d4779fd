#include "Library/exchange/BigInteger.h"
#include "Platform/values/Errors.h"

#include <QLocale>

#include <gtest/gtest.h>

namespace {

QString TextOf(const TBigInteger& Number)
{
    return Number.ToDecimalText(false);
}

} // namespace

TEST(BigInteger, ReadsDigitsAndSkipsTheRest)
{
    for (const auto& [Text, Value] : {std::pair("12,345", "12345"),
                                      {"1-2", "-12"},
                                      {"+7", "7"},
                                      {"", "0"},
                                      {"abc", "0"},
                                      {"-0", "0"},
                                      {"-00100000", "-100000"}})
        EXPECT_EQ(TextOf(TBigInteger(QString(Text))), Value) << Text;
    EXPECT_EQ(TBigInteger(QString("-0")).GetSign(), 0);

    const QString Separator = QLocale().groupSeparator();
    EXPECT_EQ(TBigInteger(-7654321).ToDecimalText(true), QString("-7,654,321").replace(",", Separator));
    EXPECT_EQ(TBigInteger(-654321).ToDecimalText(true), QString("-654,321").replace(",", Separator));
}

TEST(BigInteger, DividesTowardsZero)
{
    const struct {
        qint64 Dividend, Divisor, Quotient, Remainder;
    } Cases[] = {{-7, 5, -1, -2}, {7, -5, -1, 2}, {-3, 5, 0, -3},
                 {-3, 2, -1, -1}, {-9, 1, -9, 0}, {0, 3, 0, 0}};
    for (const auto& Case : Cases) {
        TBigInteger Number = Case.Dividend;
        qint64 Remainder = 99;
        Number.DivRemInt64(Case.Divisor, Remainder);
        EXPECT_EQ(TextOf(Number), QString::number(Case.Quotient));
        EXPECT_EQ(Remainder, Case.Remainder);
        Number = Case.Dividend;
        Number.Modulo(Case.Divisor);
        EXPECT_EQ(TextOf(Number), QString::number(Case.Remainder));
    }
    TBigInteger Half = -3;
    Half.Halve();
    EXPECT_EQ(TextOf(Half), "-1");
    Half.Halve();
    EXPECT_TRUE(Half.IsZero());
    EXPECT_REFUSAL(Half.Modulo(0), "Деление на нула");
}

TEST(BigInteger, FitsInto64BitsByMagnitude)
{
    constexpr qint64 Largest = std::numeric_limits<qint64>::max();
    qint64 Value = 5;
    EXPECT_FALSE(TBigInteger(-Largest - 1).ToInt64(Value));
    EXPECT_EQ(Value, 5);
    EXPECT_TRUE(TBigInteger(-Largest).ToInt64(Value));
    EXPECT_EQ(Value, -Largest);
    EXPECT_EQ(TextOf(-Largest - 1), "-9223372036854775808");
    EXPECT_EQ(TBigInteger(-5).Compare(3), -1);
    EXPECT_EQ(TBigInteger(-5).CompareMagnitude(3), 1);
}

// The expected numbers were computed by another program.
TEST(BigInteger, AgreesWithAnotherProgramOnLargeNumbers)
{
    const TBigInteger Base(
        QString("134932926353011465431407556218560206660497646565526598978518010214189788180602143639"
                "648365938149306976024027547721108"));
    const TBigInteger Exponent(
        QString("504746950241411363146247047694227682715869031639620771618038435050258139756785812"
                "8265304379180749999"));
    const TBigInteger Modulus(
        QString("1497899885693675779199475390510450806216795507820889827819195167629041964603173820"
                "70746463212024997446814264663508169785"));
    TBigInteger Power = Base;
    Power.ModPower(Exponent, Modulus);
    EXPECT_EQ(TextOf(Power),
              "612266361311498795144687939237548150681433076512835783693228924791619708984760048720606664"
              "9556637675236939807012834922");
    TBigInteger Even = Modulus;
    Even.SubtractInt64(1);
    Power = Base;
    Power.ModPower(Exponent, Even);
    EXPECT_EQ(TextOf(Power),
              "896352701691940000181346638392258979768294648277260459314394004387922509762792647722578748"
              "73297845584612656440503907320");

    TBigInteger Quotient = Base, Remainder;
    Quotient.Multiply(Modulus);
    Quotient.DivRem(Exponent, Remainder);
    EXPECT_EQ(TextOf(Quotient),
              "4004303837077581182509629169197632790871154329865841018639232338458368985490032907559313"
              "493803662580098909669923309951196609791230395461");
    EXPECT_EQ(TextOf(Remainder),
              "264535225704543806343926414259557489770035421979905463033480146475124430580890915238405"
              "8209346967241");
}

TEST(BigInteger, RaisesToUnusualPowers)
{
    const struct {
        qint64 Number, Exponent, Modulus, Result;
    } Cases[] = {{7, 0, 5, 1}, {7, 0, 1, 1}, {7, 1, 5, 2},  {7, -1, 5, 7},
                 {7, 3, 0, 7}, {7, 3, 1, 0}, {-2, 3, 5, -3}};
    for (const auto& Case : Cases) {
        TBigInteger Number = Case.Number;
        Number.ModPower(Case.Exponent, Case.Modulus);
        EXPECT_EQ(TextOf(Number), QString::number(Case.Result)) << Case.Number << "^" << Case.Exponent;
    }
}

TEST(BigInteger, FindsPrimes)
{
    for (int Number = -5; Number <= 150; ++Number) {
        bool IsPrime = Number > 1;
        for (int Divisor = 2; Divisor < Number; ++Divisor)
            IsPrime = IsPrime && Number % Divisor != 0;
        EXPECT_EQ(TBigInteger(Number).IsLikelyPrime(), IsPrime) << Number;
    }
    for (const auto& [From, Next] : {std::pair(7, 11), {8, 11}, {2, 3}, {1, 2}, {0, 2}, {113, 127}}) {
        TBigInteger Number = From;
        Number.NextLikelyPrime();
        EXPECT_EQ(TextOf(Number), QString::number(Next));
    }
}

TEST(BigInteger, TwoSidesAgreeOnAKey)
{
    const TBigInteger Base = 5, Modulus(QString("170141183460469231731687303715884105727"));
    const auto Raised = [&](TBigInteger Number, const TBigInteger& Secret) {
        Number.ModPower(Secret, Modulus);
        return Number;
    };
    TBigInteger Ours, Theirs;
    for (TBigInteger* Secret : {&Ours, &Theirs}) {
        Secret->AssignRandomDigits(100);
        EXPECT_EQ(TextOf(*Secret).size(), 100);
        Secret->NextLikelyPrime();
    }
    EXPECT_NE(Ours.Compare(Theirs), 0);
    EXPECT_EQ(TextOf(Raised(Raised(Base, Theirs), Ours)), TextOf(Raised(Raised(Base, Ours), Theirs)));

    for (int Try = 0; Try < 50; ++Try) {
        Ours.AssignRandomDigits(0);
        EXPECT_TRUE(Ours.CompareInt64(0) > 0 && Ours.CompareInt64(10) < 0);
    }
}
