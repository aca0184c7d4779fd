#include "Library/texts/Texts.h"
#include "Library/texts/CheckedCode.h"
#include "Library/texts/PersonalNumber.h"
#include "Library/texts/Splitting.h"
#include "Platform/values/Errors.h"

#include <gtest/gtest.h>

TEST(Texts, TrimAndPad)
{
    EXPECT_EQ(TrimLeftChar("000120", '0'), "120");
    EXPECT_EQ(TrimRightChar("1.500", '0'), "1.5");
    EXPECT_EQ(TrimRightChar("000", '0'), "");
    EXPECT_EQ(PadLeftChar("42", '0', 6), "000042");
    EXPECT_EQ(PadRightChar("42", '0', 1), "42");
    EXPECT_EQ(PadBetween("Aspirin", "12.50", 10, ' '), "Aspir12.50");
    EXPECT_EQ(PadBetween("Aspirin", "12.50", 16, ' '), "Aspirin    12.50");
    EXPECT_EQ(PadBetween("Asp", "123456", 5, ' '), "Asp123456");
}

TEST(Texts, AreClassified)
{
    const std::pair<const char*, int> Cases[] = {{"123", 1}, {"abc", 0}, {"a1", 2}, {"1a", 2}, {"", 2}};
    for (const auto& [Text, Class] : Cases)
        EXPECT_EQ(ClassifyDigits(Text), Class) << Text;
    EXPECT_TRUE(IsDigitsOnly(""));
    EXPECT_FALSE(IsDigitsOnly("٣"));
    EXPECT_TRUE(ContainsCyrillic("vit. Я"));
    EXPECT_FALSE(ContainsCyrillic("№ 5 „x“"));
    EXPECT_EQ(BackPosChar('\\', "C:\\a\\b\\c.txt", 0), 7);
    EXPECT_EQ(BackPosChar('\\', "C:\\a\\b\\c.txt", 1), 5);
    EXPECT_EQ(BackPosChar('\\', "C:\\a\\b\\c.txt", 3), 0);
    EXPECT_EQ(BackPosChar('a', "a", 1), 0);
    EXPECT_EQ(MikToWin1251("\x80\xB1 1"), "Ас 1"); // the MIK letters А and с
}

TEST(Splitting, GivesTheFields)
{
    QString Left, Right;
    EXPECT_TRUE(SplitAtChar("key=a=b", '=', Left, Right));
    EXPECT_EQ(Left + "|" + Right, "key|a=b");
    EXPECT_FALSE(SplitAtChar("key", '=', Left, Right));
    EXPECT_EQ(Left + "|" + Right, "|key");

    EXPECT_EQ(SplitBySeparators("a;,b,", ",;", true), QStringList({"a", "", "b"}));
    EXPECT_EQ(SplitBySeparators("a;,b,", ",;", false), QStringList({"a", "b"}));

    const std::pair<const char*, QStringList> Cases[] = {
        {"a,b,", {"a", "b"}},
        {"a,,b", {"a", "", "b"}},
        {"\"1,5 \"\"x\"\"\",2", {"1,5 \"x\"", "2"}},
        {"a\r\nb\rc\n", {"a", "b", "c"}},
        {"ab\"c,d\"e", {"abc,de"}},
        {"", {}},
    };
    for (const auto& [Text, Fields] : Cases)
        EXPECT_EQ(SplitQuotedTextToList(Text, ",\r\n"), Fields) << Text;
    QStringList List{"0"};
    SplitQuotedText("1;2", List, ";", false);
    EXPECT_EQ(List, QStringList({"0", "1", "2"}));
    for (const QStringList& Items : {QStringList{"\"a\"", "b \"c\"", "d"}, QStringList()})
        EXPECT_EQ(SplitQuotedTextToList(JoinQuotedText(Items, ";"), ";"), Items);
}

TEST(PersonalNumber, TellsBirthDateAgeAndSex)
{
    const struct {
        const char* EGN;
        QDate Born;
        bool Male;
    } Cases[] = {
        {"7523169263", QDate(1875, 3, 16), true},
        {"8032056031", QDate(1880, 12, 5), false},
        {"7501020018", QDate(1975, 1, 2), false},
        {"0443258501", QDate(2004, 3, 25), true},
    };
    for (const auto& Case : Cases) {
        EXPECT_TRUE(IsValidEGN(Case.EGN)) << Case.EGN;
        EXPECT_EQ(EGNToBirthDate(Case.EGN), Case.Born);
        EXPECT_EQ(EGNMatchesSex(Case.EGN, true), Case.Male);
        EXPECT_TRUE(IsValidEGN(Case.EGN + QString("x")));
        for (int At = 0; At < 10; ++At) {
            QString Wrong = Case.EGN;
            Wrong[At] = QChar('0' + (Wrong[At].digitValue() + 1) % 10);
            EXPECT_FALSE(IsValidEGN(Wrong)) << qPrintable(Wrong);
        }
    }
    for (const char* Wrong : {"", "750102001", "75010200a8", "0000000000", "7561020018"})
        EXPECT_THROW(EGNToBirthDate(Wrong), EConvertError) << Wrong;

    EXPECT_EQ(EGNAgeInYears("0443258501", QDate(2022, 3, 24)), 17);
    EXPECT_EQ(EGNAgeInYears("0443258501", QDate(2022, 3, 25)), 18);
}

TEST(CheckedCode, IsAnEAN8)
{
    EXPECT_EQ(BuildCheckedCode(1), "00000017");
    EXPECT_EQ(BuildCheckedCode(123456), "01234565");
}
