#include "Library/values/Dates.h"
#include "Library/values/Rounding.h"
#include "Library/values/Value.h"
#include "Library/values/Variants.h"
#include "Platform/values/Errors.h"

#include <gtest/gtest.h>

TEST(Rounding, OfMoneyInEveryMode)
{
    const struct {
        int Factor;
        uchar Mode;
        double Value, Rounded;
    } Cases[] = {
        {100, 0, 2.345, 2.35},   {100, 0, -2.345, -2.35},  {100, 0, 2.3449, 2.34},
        {1, 0, 2.5, 3},          {1, 0, -2.5, -3},         {100, 1, 2.341, 2.35},
        {100, 1, -2.341, -2.35}, {100, 1, 2.34, 2.34},     {100, 2, 2.349, 2.34},
        {100, 7, -2.349, -2.34}, {1000, 0, 0.0005, 0.001}, {10000, 1, 1.2345, 1.2345},
        {20, 0, 1.026, 1.05},    {100, 1, 0, 0},           {100, 0, 9e7 + .555, 9e7 + .56},
    };
    for (const auto& Case : Cases)
        EXPECT_EQ(RND(Case.Factor, Case.Mode, Currency(Case.Value)), Currency(Case.Rounded))
            << Case.Factor << " " << int(Case.Mode) << " " << Case.Value;
    EXPECT_EQ(RND(10000, 0, Currency::FromUnits(9223372036854775807)),
              Currency::FromUnits(9223372036854775807));
    EXPECT_THROW(RND(100000, 0, Currency(1)), EAssertion);
}

TEST(Rounding, OfFloatingValues)
{
    EXPECT_DOUBLE_EQ(RoundByMode(rmHalfUp, -2.345, 100), -2.35);
    EXPECT_DOUBLE_EQ(RoundByMode(rmUp, 2.34000001, 100), 2.34); // an arithmetic error is no remainder
    EXPECT_DOUBLE_EQ(RoundByMode(rmDown, 0.29 * 100, 1), 29);   // 28.999999999999996
    EXPECT_DOUBLE_EQ(RoundExtended(5, rmHalfUp, 1.000005), 1.00001);
    EXPECT_DOUBLE_EQ(RoundExtended(5, rmDown, 1.234569), 1.23456);
    EXPECT_THROW(RoundExtended(4, rmHalfUp, 1), EAssertion);
    try {
        RoundByMode(rmHalfUp, 1e18, 100);
        FAIL();
    } catch (const EError& Error) {
        EXPECT_EQ(Error.Message(), "Overflow on rounding 1E+18 with a factor of 100.");
    }
}

TEST(Variants, BecomeNumbersWithADefaultForNull)
{
    EXPECT_EQ(VarToIntDef(QVariant(), 7), 7);
    EXPECT_EQ(VarToIntDef(QVariant(QMetaType::fromType<int>()), 7), 7);
    EXPECT_EQ(VarToIntDef(Unassigned(), 7), 0);
    EXPECT_EQ(VarToIntDef("12", 7), 12);
    EXPECT_EQ(VarToIntDef(2.5, 7), 2);
    EXPECT_EQ(VarToInt64Def(Currency(3), 7), 3);
    EXPECT_EQ(VarToFloatDef("1,5", 0), 1.5);
    EXPECT_EQ(VarToCurrDef(1.23456, 0), Currency(1.2346));
    EXPECT_EQ(VarToCurrDef("12345678901234.5678", 0), Currency::FromUnits(123456789012345678));
    EXPECT_THROW(VarToIntDef("12a", 7), EConvertError);
    EXPECT_THROW(VarToIntDef("", 7), EConvertError);
    EXPECT_THROW(VarToIntDef(3e9, 7), EConvertError);
    EXPECT_THROW(VarToFloatDef(QDate(2024, 1, 1), 7), EConvertError);
}

TEST(Variants, OfUnknownTextBecomeNumbersToo)
{
    const std::pair<QVariant, int> Cases[] = {{" 42 ", 42}, {"abc", 7}, {"", 7},  {"1.5", 7},     {"True", 1},
                                              {"False", 0}, {true, 1},  {2.5, 2}, {QVariant(), 7}};
    for (const auto& [Value, Number] : Cases)
        EXPECT_EQ(VarAsIntDef(Value, 7), Number) << qPrintable(Value.toString());
}

TEST(Variants, Compare)
{
    const QVariantList Short{1, 2}, Long{1, 2, 3}, Other{1, 3}, Nested{1, QVariant(QVariantList{2, "b"})};
    const struct {
        QVariant A, B;
        TVariantRelation Relation;
    } Cases[] = {
        {1, 1.0, vrEqual},
        {Currency(12.3), 12.3, vrEqual},
        {"10", 9, vrGreater},
        {"10", "9", vrLess},
        {"а", "Б", vrGreater},
        {QDate(2024, 1, 2), QDateTime(QDate(2024, 1, 2), QTime(8, 0)), vrLess},
        {QDate(1991, 3, 31), "31.03.1991", vrEqual}, // a day that begins at 01:00 in Bulgaria
        {QVariant(), QVariant(), vrEqual},
        {QVariant(), 0, vrNotComparable},
        {QVariant(), Unassigned(), vrNotComparable},
        {Short, Long, vrLess},
        {Other, Long, vrGreater},
        {Short, Short, vrEqual},
        {Nested, QVariantList{1, QVariant(QVariantList{2, "a"})}, vrGreater},
        {Short, 1, vrNotComparable},
    };
    for (const auto& Case : Cases)
        EXPECT_EQ(CompareVariants(Case.A, Case.B), Case.Relation)
            << qPrintable(Case.A.toString()) << " " << qPrintable(Case.B.toString());
}

TEST(Dates, WholeMonthsBetween)
{
    EXPECT_EQ(MonthsBetweenDates(QDate(2023, 1, 31), QDate(2023, 2, 28)), 0);
    EXPECT_EQ(MonthsBetweenDates(QDate(2023, 3, 15), QDate(2023, 1, 15)), 2);
    EXPECT_EQ(MonthsBetweenDates(QDate(2022, 12, 1), QDate(2024, 1, 1)), 13);
}
