#include "Library/expressions/DVEvaluator.h"
#include "Library/expressions/DVParser.h"
#include "Platform/values/Errors.h"

#include <gtest/gtest.h>

namespace {

// Gives the values of a row, as a list does for its filter.
void GiveParam(const QString& Name, QVariant& Value)
{
    static const QVariantMap Row{{"a", 1},
                                 {"b", "x"},
                                 {"x", 5},
                                 {"NAME", "Аспирин 500"},
                                 {"PRICE", Currency(12.3)},
                                 {"SOLD", QDate(2024, 2, 29)},
                                 {"BORN", QDate(1991, 3, 31)},
                                 {"IS_ACTIVE", true},
                                 {"EMPTY", QVariant()}};
    if (Row.contains(Name))
        Value = Row[Name];
}

TValue Evaluated(const char* Text)
{
    TDVEvaluator Evaluator;
    Evaluator.OnGetParam = GiveParam;
    Evaluator.SetText(Text);
    Evaluator.Evaluate();
    return Evaluator.Result().Value();
}

QString Failure(const char* Text)
{
    try {
        return "no failure but " + Evaluated(Text).ToText();
    } catch (const EError& Error) {
        return Error.Message();
    }
}

} // namespace

TEST(Parser, CutsAnExpressionIntoTokens)
{
    const struct {
        const char* Text;
        const char* Tokens; // each with the number of its kind
    } Cases[] = {
        {"a-1", "a:4 -:2 1:3"},
        {"(-1) - 1", "(:6 -1:3 ):6 -:2 1:3"},
        {"a>=-1.50", "a:4 >=:2 -1.50:3"},
        {"x =+ 2", "x:4 =:2 2:3"},
        {"'it''s \"'", "it:5 s \":5"},
        {"not Upper(@p1) := $ 1F", "not:2 Upper:8 (:6 @p1:9 ):6 :=:10 $1F:3"},
        {"a /* b */ {c} // d\n= 1", "a:4  b :7 c:7  d:7 =:2 1:3"},
        {"ukn, ж;@ 1", "ukn:2 ,:6 ж:6 ;:6 @:6 1:3"},
        {"  ", ""},
    };
    for (const auto& Case : Cases) {
        QStringList Tokens;
        TDVParser Parser;
        for (Parser.SetText(Case.Text); !Parser.AtEnd();) {
            Parser.NextToken();
            if (Parser.TokenKind() != ttNone)
                Tokens += Parser.Token() + ":" + QString::number(Parser.TokenKind());
        }
        EXPECT_EQ(Tokens.join(' '), QString(Case.Tokens));
    }
    TDVParser Hex;
    Hex.SetText("$ 1F");
    Hex.NextToken();
    EXPECT_EQ(Hex.Number(), 31);
}

TEST(Evaluator, TellsWhichRowsPass)
{
    const std::pair<const char*, bool> Cases[] = {
        {"(a = 1) AND (b = 'x')", true},
        {"(a = 2) or (b = \"y\")", false},
        {"NOT (a = 2)", true},
        {"NOT NOT IS_ACTIVE", true},
        {"IS_ACTIVE XOR (a = 1)", false},
        {"(a = 2) AND (EMPTY = 1)", false}, // the right side isn't evaluated
        {"IS_ACTIVE OR EMPTY", true},
        {"x IN (1, 2, 5)", true},
        {"x IN (1, (2), -5)", false},
        {"b IN ('y'; 'x')", true},
        {"x BETWEEN 1 AND 5", true},
        {"x BETWEEN (1 + 5) AND 10", false},
        {"x BETWEEN -1 AND 4.5", false},
        {"SOLD BETWEEN '01.02.2024' AND '29.02.2024'", true},
        {"SOLD IN ('28.2.2024', '29.2.2024')", true},
        {"SOLD > '2024-02-29'", false},
        {"BORN = '31.03.1991'", true},
        {"NAME LIKE 'Аспирин%'", true},
        {"NAME LIKE 'аспирин%'", false},
        {"PRICE = 12.3", true},
        {"PRICE * 3 = 36.9", true}, // exact, unlike floating point
        {"PRICE + 0.1 >= '12,4'", true},
        {"b = 'X'", false},
        {"b > 'X'", true},
        {"x - 1 * 2 + 8 / 4 = 5", true},
        {"x = 5 // what we ordered", true},
        {"TRUE = x > 4", true}, // comparisons group to the right
        {"@x = $5", true},
    };
    for (const auto& [Text, Passes] : Cases)
        EXPECT_EQ(Evaluated(Text).ToText(), Passes ? "True" : "False") << Text;
    EXPECT_EQ(Evaluated("6 AND 3 OR 8").ToInteger(), 10);
}

TEST(Evaluator, CallsFunctions)
{
    const std::pair<const char*, const char*> Cases[] = {
        {"TRIM('  a b ') + '|' + LTRIM(' a ') + '|' + RTRIM(' a ')", "a b|a | a"},
        {"LENGTH('abc')", "3"},
        {"CHAR(192)", "А"},
        {"upper('abж') + LCASE('ABЖ')", "ABжabЖ"},
        {"CHARINDEX('b', 'abc')", "2"},
        {"CHARINDEX('z', 'abc')", "0"},
        {"INSERTSTR(2, 'abc', 'XY') + INSERTSTR(-1, 'a', 'X') + INSERTSTR(9, 'a', 'X')", "aXYbcXaaX"},
        {"LEFT('abc', 2) + RIGHT('abc', 2) + RIGHT('abc', 9)", "abbcabc"},
        {"'[' + SPACE(2) + ']'", "[  ]"},
        {"STRING('a', 1.5, PRICE, SOLD)", "a1,512,329.02.2024"},
        {"STUFF('abcdef', 2, 3, 'X')", "aXef"},
        {"SUBSTRING('abcdef', -2)", "ef"},
        {"SUBSTR('abcdef', 2, 3)", "bcd"},
        {"SUBSTR('abcdef', 4, -2)", "cd"},
        {"SUBSTR('abcdef', -3, 2)", "de"},
        {"SUBSTR('abcdef', -3, -2)", "cd"},
        {"LOCATE('abc', 'b')", "2"},
        {"LOCATE('abcabc', 'c', 4)", "6"},
        {"LOCATE('abc', 'x', 2)", "0"},
        {"LOCATE('abc', 'abcd')", "0"},
        {"REPEAT('ab', 2) + REPLICATE('c', 3)", "ababccc"},
        {"INTTOHEX(255) + ' ' + INTTOHEX(-1)", "FF FFFFFFFF"},
        {"HEXTOINT('$FF') + HEXTOINT('10')", "265"},
        {"SIGN(-2.5)", "-1"},
        {"ROUND(2.375, 2)", "2,38"},
        {"ROUND(-2.375, 2)", "-2,38"},
        {"ROUND(123, 2)", "123"},
        {"ROUND(1250, -2)", "1300"},
        {"TRUNCATE(-1.789, 1)", "-1,7"},
        {"TRUNCATE(1234.56, -2)", "1200"},
        {"STR(12.5)", "13"},
        {"STR(1234.5678, 7, 3)", "1234,56"},
        {"STR(1234.5678, 5, 3)", "1234"},
        {"STR(1234.5678, 3)", "***"},
    };
    for (const auto& [Text, Result] : Cases)
        EXPECT_EQ(Evaluated(Text).ToText(), QString(Result)) << Text;
}

TEST(Evaluator, MatchesPatterns)
{
    const std::pair<const char*, bool> Cases[] = {
        {"'ABC' LIKE 'A%'", true},      {"'abc' LIKE 'A%'", false},
        {"'B1' LIKE '[A-C]_'", true},   {"'1x' LIKE '[^a-z]%'", true},
        {"'ax' LIKE '[^a-z]%'", false}, {"'aXbXc' LIKE '%X%c'", true},
        {"'aXbXc' LIKE '%X'", false},   {"'' LIKE '%'", true},
        {"'' LIKE '_'", false},         {"'b' LIKE '[xa - c]'", true},
        {"'^' LIKE '[x^]'", true},      {"'d' LIKE '[a-cx'", false},
        {"'aab' LIKE '%ab'", true},     {"'Жълт' LIKE '[А-Я]ъ__'", true},
        {"'abc' LIKE 'ab'", false},
    };
    for (const auto& [Text, Matches] : Cases)
        EXPECT_EQ(Evaluated(Text).ToText(), Matches ? "True" : "False") << Text;
    EXPECT_EQ(Evaluated("REPEAT('a', 5000) LIKE '%a%a%a%a%a%a%a%a%b'").ToText(), "False"); // in no time
}

TEST(Evaluator, RefusesWhatNoStackHolds)
{
    const QString Sum = QString("1+").repeated(1000) + "1";
    EXPECT_EQ(Evaluated(Sum.toUtf8().constData()).ToText(), "1001");
    for (const QString& Text :
         {QString(2000, '(') + "1" + QString(2000, ')'), QString("NOT ").repeated(100'000) + "a",
          QString("1+").repeated(100'000) + "1", QString("1=").repeated(100'000) + "1"})
        EXPECT_THROW(Evaluated(Text.toUtf8().constData()), EError) << Text.left(10).toStdString();
}

TEST(Evaluator, SaysWhatIsWrong)
{
    const std::pair<const char*, const char*> Cases[] = {
        {"(a = 1", "Missing close bracket."},
        {"a = 1)", "Missing open bracket."},
        {"LEFT('a'", "Missing close bracket."},
        {"", "Missing expression or expression tree."},
        {"a = 1 b = 2", "Syntax error. End of expression expected but b found."},
        {"a => 1", "Syntax error. End of expression expected but => found."},
        {"a NOT b", "Syntax error. End of expression expected but NOT found."},
        {"a = ", "Syntax error. Value expected but end of expression found."},
        {"x BETWEEN 1+1 AND 10", "Syntax error. AND expected but + found."},
        {"x BETWEEN , AND 10", "Syntax error. Symbol or digit expected but , found."},
        {"x IN 12", "Syntax error. ( expected but 1 found."},
        {"LEFT = 1", "Syntax error. ( expected but = found."},
        {"TRIM()", "Invalid argument number for function TRIM."},
        {"LEFT('a')", "Invalid argument number for function LEFT."},
        {"c = 1", "No value for variable c was given."},
        {"a = NULL", "Invalid Variant Type."},
        {"EMPTY = 1", "Invalid Variant Type."},
        {"a IN ()", "Invalid Variant Type."},
        {"a = 'x", "Missing end of string."},
        {"a = 1 /* x", "Missing end of comment."},
        {"a = 1.2.3", "„1.2.3“ не е число."},
        {"a = 'x'", "„x“ не е число."},
        {"a / 0 = 1", "Деление на нула."},
    };
    for (const auto& [Text, Message] : Cases)
        EXPECT_EQ(Failure(Text), QString(Message)) << Text;

    TDVEvaluator Evaluator;
    Evaluator.SetText("a = 1");
    EXPECT_REFUSAL(Evaluator.Evaluate(), "OnGetParam should"); // nobody has set OnGetParam
    Evaluator.SetText("1 + 1");
    Evaluator.Evaluate();
    EXPECT_REFUSAL(Evaluator.Result().AsBoolean(), "Invalid Variant Type");
    EXPECT_REFUSAL(Evaluator.SetText("1 +"), "Value expected but end of expression");
    EXPECT_REFUSAL(Evaluator.SetText("1 +"), "Value expected but end of expression");
    EXPECT_REFUSAL(Evaluator.Evaluate(), "Missing expression or expression tree");
}

TEST(Evaluator, ReadsNumberedNamesOfManyRows)
{
    const struct {
        QString Name;
        double Price;
    } Rows[] = {{"Аналгин", 2}, {"Аспирин", 12}, {"Бронхолитин", 20}};
    TDVEvaluator Filter;
    Filter.SetText("(PRICE > 10) AND (NAME < 'Б') AND (PRICE < 100)");
    EXPECT_EQ(Filter.Names(), QStringList({"PRICE", "NAME"}));
    QStringList Passed;
    for (const auto& Row : Rows) {
        Filter.OnReadName = [&Row](int Name, TValue& Value) {
            Value = Name == 0 ? TValue(Row.Price) : TValue::Borrowed(Row.Name);
        };
        Filter.Evaluate();
        if (Filter.Result().AsBoolean())
            Passed += Row.Name;
    }
    EXPECT_EQ(Passed, QStringList("Аспирин"));
}
