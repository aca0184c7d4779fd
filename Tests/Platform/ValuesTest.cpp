#include "Platform/values/CodePages.h"
#include "Platform/values/Currency.h"
#include "Platform/values/Errors.h"

#include <QVariant>

#include <gtest/gtest.h>

TEST(Currency, RoundsProductsAndQuotientsToTheEvenDigit)
{
    EXPECT_EQ(Currency::FromUnits(5) * Currency::FromUnits(5000), Currency::FromUnits(2)); // 2.5 units
    EXPECT_EQ(Currency::FromUnits(7) * Currency::FromUnits(5000), Currency::FromUnits(4)); // 3.5 units
    EXPECT_EQ(Currency(-1) / Currency(3), Currency::FromUnits(-3333));
    EXPECT_EQ(Currency(0.00025), Currency::FromUnits(2));
    EXPECT_EQ(Currency(900'000'000) * Currency(1000), Currency(900'000'000'000LL));
    EXPECT_REFUSAL(Currency(900'000'000'000LL) * Currency(1000000), "Сумата е твърде голяма");
    EXPECT_REFUSAL(Currency(1) / Currency(0), "Деление на нула");
}

TEST(Currency, ReadsAndWritesText)
{
    const struct {
        const char* Text;
        qint64 Units;
        const char* Written;
    } Cases[] = {{"12,5", 125000, "12.5"},     {" -0.01 ", -100, "-0.01"},
                 {".5", 5000, "0.5"},          {"7", 70000, "7"},
                 {"1.00005", 10000, "1"},      {"1.00015", 10002, "1.0002"},
                 {"1.000051", 10001, "1.0001"}};
    for (const auto& Case : Cases) {
        bool Ok = false;
        const Currency Value = Currency::FromString(Case.Text, &Ok);
        EXPECT_TRUE(Ok) << Case.Text;
        EXPECT_EQ(Value.Units(), Case.Units) << Case.Text;
        EXPECT_EQ(Value.ToString(), Case.Written);
    }
    for (const char* Text : {"", "-", "1.2.3", "12a", "1e5", ","}) {
        bool Ok = true;
        Currency::FromString(Text, &Ok);
        EXPECT_FALSE(Ok) << Text;
    }
}

TEST(Currency, LivesInVariants)
{
    const QVariant Price = QVariant::fromValue(Currency(12.5));
    EXPECT_EQ(Price.toDouble(), 12.5);
    EXPECT_EQ(Price.toString(), "12.5");
    EXPECT_EQ(QVariant("3,20").value<Currency>(), Currency(3.2));
    EXPECT_TRUE(QVariant::compare(Price, QVariant::fromValue(Currency(13))) == QPartialOrdering::Less);
}

TEST(CodePages, GoThereAndBack)
{
    EXPECT_EQ(ToWin1251(u"Аспирин № 5 €?"), QByteArray("\xC0\xF1\xEF\xE8\xF0\xE8\xED \xB9 5 \x88?"));
    EXPECT_EQ(ToMik(u"Лек"), QByteArray("\x8B\xA5\xAA"));
    QByteArray All;
    for (int Code = 0; Code < 256; ++Code)
        All += static_cast<char>(Code);
    EXPECT_EQ(ToWin1251(FromWin1251(All)), All);
    EXPECT_EQ(ToMik(FromMik(All)), All);
    EXPECT_EQ(ToWin1251(u"日😀"), "??");
    EXPECT_EQ(ToWin1251(u"Müller-Weiß ½ ≥ 10 m² β\u0301 и\u0306"), "Muller-Weiss 1/2 >= 10 m2 beta \xE9");
    EXPECT_FALSE(FitsWin1251(u"Ω"));
}
