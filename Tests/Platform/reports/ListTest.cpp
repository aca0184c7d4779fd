#include "Tests/Platform/reports/PrintedReport.h"

TEST_F(PrintedReport, AListSumsItsGroupsAndItself)
{
    Lines.AppendRow({"Чай", "Мента", 2, Currency::FromString("1234.5")});
    Lines.AppendRow({"Чай", "Лайка", 3, Currency(2)});
    Lines.AppendRow({"Крем", "Невен", {}, {}});
    const auto Pages = Print(R"(
list Lines
    group KIND "Вид: {KIND}"
        total "{KIND}, {count} бр.:"
    NAME "Стока"
    QUANTITY "Брой" 20 sum
    PRICE "Цени|Продажна" 30 sum
    PRICE "Цени|Най-висока" 30 max 0.0
)");
    EXPECT_EQ(Text(*Pages), "Стока|Брой|Цени\n"
                            "Продажна|Най-висока\n"
                            "Вид: Чай\n"
                            "Мента|2|1\u00A0234,50|1\u00A0234,5\n"
                            "Лайка|3|2,00|2,0\n"
                            "Чай, 2 бр.:|5|1\u00A0236,50|1\u00A0234,5\n"
                            "Вид: Крем\n"
                            "Невен\n"
                            "Крем, 1 бр.:\n"
                            "Всичко:|5|1\u00A0236,50|1\u00A0234,5");
}

TEST_F(PrintedReport, AListShowsWhatItsConditionsAllow)
{
    Variables = {{"ByKind", "F"}, {"Year", 2026}};
    const char Layout[] = R"(
title "Видове" when ByKind
title "Стоки" unless ByKind
list Lines
    group KIND when ByKind
    NAME "Стока към {Year}"
    KIND "Вид" when QUANTITY
    rows bold struck when QUANTITY
)";
    EXPECT_EQ(Texts(*Print(Layout))[1], "Стока към 2026") << "without rows";
    Lines.AppendRow({"Чай", "Мента", 2, {}});
    Lines.AppendRow({"Чай", "Лайка\r\nедра", 0, {}});
    const auto Pages = Print(Layout);
    EXPECT_EQ(Pages->Title, "Стоки");
    EXPECT_TRUE(Texts(*Pages).join('\n').startsWith("Стоки\nСтока към 2026|Вид\nМента|Чай\nЛайка\nедра|Чай"));
    for (const auto& [At, Block] : Pages->Page(0)->Blocks)
        if (Block->Role == TPageBlock::Body && Block->Texts.size() == 2) {
            EXPECT_EQ(Block->Texts[0].Letters.Bold, Block->Texts[0].Text == "Мента");
            EXPECT_EQ(Block->Texts[0].Letters.Struck, Block->Texts[0].Text == "Мента");
        }
    Variables["ByKind"] = "T";
    EXPECT_TRUE(Texts(*Print(Layout)).join('\n').startsWith("Видове\nСтока към 2026|Вид\nЧай\nМента|Чай"));
}

TEST_F(PrintedReport, AListMayLeaveZerosOutAndKeepsSumsOfItsDataWithTheirRows)
{
    Lines.AppendRow({"Чай", "Мента", 0, {}});
    Lines.AppendRow({"Чай", "Лайка", 10, {}});
    Lines.AppendRow({"Чай", "Чай общо", 10, Currency::FromString("0.5")});
    const auto Pages =
        Print("list Lines\n NAME \"Стока\"\n QUANTITY \"Брой\" 20 sum\n PRICE \"Цена\" 20 0.00\n"
              " rows nozeros\n rows sums bold when PRICE\n");
    EXPECT_EQ(Text(*Pages), "Стока|Брой|Цена\nМента\nЛайка|10\nЧай общо|10|0,50\nОбщо:|20");
    for (const auto& [At, Block] : Pages->Page(0)->Blocks)
        if (Block->Role == TPageBlock::Body && !Block->Texts.empty() && Block->Texts[0].Text != "Чай общо") {
            EXPECT_EQ(Block->KeepWithNext, Block->Texts[0].Text == "Лайка")
                << qPrintable(Block->Texts[0].Text);
        }
}

TEST_F(PrintedReport, AListGoesOverPagesWithoutLosingARow)
{
    for (int Row = 1; Row <= 300; ++Row)
        Lines.AppendRow({Row <= 150 ? "A" : "B", QString("Стока %1").arg(Row), 1, Currency(1)});
    const auto Pages =
        Print("title \"Стоки\"\nlist Lines\n group KIND\n NAME \"Име\"\n QUANTITY \"Брой\" 20 sum\n");
    int Next = 1;
    for (int Page = 0; Page < Pages->Count(); ++Page) {
        const QStringList Shown = Texts(*Pages, Page);
        EXPECT_EQ(Shown[0], "Стоки") << "the title runs on";
        EXPECT_EQ(Shown[1], "Име|Брой");
        EXPECT_TRUE(Shown.last().endsWith(QString("Стр. %1 от %2").arg(Page + 1).arg(PageCountMark)));
        EXPECT_TRUE(Shown[2] == "A" || Shown[2] == "B" || Shown[2].endsWith(" (продължение)"));
        EXPECT_TRUE(Shown[3].startsWith("Стока")) << "no sum stands without a row above it";
        EXPECT_THAT(Shown[Shown.size() - 2], testing::Not(testing::AnyOf("A", "B")))
            << "no group begins below its rows";
        for (const QString& Line : Shown.filter("Стока"))
            EXPECT_EQ(Line, QString("Стока %1|1").arg(Next++));
    }
    EXPECT_EQ(Next, 301);
    EXPECT_GT(Pages->Count(), 4);
}

TEST_F(PrintedReport, EveryPageTellsWhatItBelongsToAndNoneHoldsOnlyTheSignature)
{
    Variables = {{"Period", "за март"}, {"Filters", ""}};
    for (int Row = 0; Row < 120; ++Row) {
        Lines.AppendRow({"", "Стока", 1, Currency(1)});
        const auto Pages = Print("title \"Стоки\"\nsubtitle \"{Period}\"\nsubtitle \"{Filters}\"\n"
                                 "list Lines\n NAME \"Име\"\nspace 12\n\"МОЛ: ......\"\n");
        const QStringList Last = Texts(*Pages, Pages->Count() - 1);
        EXPECT_EQ(Last.mid(0, 4), QStringList({"Стоки", "за март", "Име", "Стока"})) << Row;
        EXPECT_EQ(Last[Last.size() - 2], "МОЛ: ......");
    }
    Variables["Period"] = QString("за много стоки ").repeated(300);
    const auto Pages = Print("title \"Стоки\"\nsubtitle \"{Period}\"\nlist Lines\n NAME \"Име\"\n");
    EXPECT_LE(Pages->Count(), 4) << "what was chosen leaves room for the rows";
}

TEST_F(PrintedReport, TheFirstPageIsReadyBeforeTheRowsAreRead)
{
    for (int Row = 0; Row < 1000; ++Row)
        Lines.AppendRow({"A", "Стока", 1, Currency(1)});
    int Read = 0;
    Data.OnVariable = [&](const QString&, QVariant&) { return ++Read > 0; };
    const auto Pages = Print("list Lines\n \"{Seen}\" \"Видяно\"\n");
    ASSERT_TRUE(Pages->Page(0));
    EXPECT_LT(Read, 100);
    EXPECT_FALSE(Pages->IsComplete());
    Pages->Count();
    EXPECT_EQ(Read, 1000);
}

TEST_F(PrintedReport, NoTextIsCut)
{
    QStringList Words;
    for (int Word = 0; Word < 600; ++Word)
        Words += QString::number(1000 + Word);
    Lines.AppendRow({"Дългадумабезинтервал", Words.join(' '), 1234567, Currency(223456789)});
    const auto Pages =
        Print("list Lines\n KIND \"Вид\" 12\n NAME \"Описание\" 12\n PRICE \"Цена\" 12\n \"\" \"\" 150\n");
    QString Found;
    for (int Page = 0; Page < Pages->Count(); ++Page)
        for (const auto& [At, Block] : Pages->Page(Page)->Blocks)
            for (const TPageText& Text : Block->Texts) {
                const qreal Bottom = At.y() + Text.Place.top() +
                                     (Text.Text.count('\n') + 1) * Pages->Font().LineHeight(Text.Letters);
                EXPECT_LE(Bottom, Pages->PaperSize().height());
                for (const QString& Line : Text.Text.split('\n'))
                    EXPECT_LE(Pages->Font().Width(Line, Text.Letters), Text.Place.width() + 0.01)
                        << qPrintable(Line);
                if (Text.Text.startsWith('1'))
                    Found += Text.Text.simplified() + ' ';
            }
    EXPECT_GT(Pages->Count(), 1) << "a row higher than a page goes on";
    EXPECT_TRUE(Found.contains(Words.join(' ')));
}

TEST_F(PrintedReport, WhatNoPageCanHoldStillEnds)
{
    Lines.AppendRow({"", "Стока", 1, {}});
    for (const char* Layout :
         {"\"Я\" size 900", "top\n form 400\n\"Ред\"", "list Lines\n NAME \"Име\" turned\n",
          "list Lines\n NAME \"Много дълго изправено заглавие на тясна колона в малък лист\" turned\n",
          "form 900\n 10 800 \"Долу\""}) {
        const auto Pages = Print("paper 80x60 margins 5\n" + QString(Layout));
        for (int Page = 0; Page < 20; ++Page)
            Pages->MakeNext();
        EXPECT_TRUE(Pages->IsComplete()) << Layout;
    }
}

TEST_F(PrintedReport, AFailureOnTheWayLeavesNoHalfReport)
{
    for (int Row = 0; Row < 200; ++Row)
        Lines.AppendRow({"", "Стока", Row, {}});
    Data.OnVariable = [&](const QString&, QVariant& Value) {
        if (!Lines.IsEmpty() && ++Asked == 100)
            throw EError("Връзката прекъсна.");
        return true;
    };
    const auto Pages = Print("list Lines\n \"{QUANTITY}{Broken}\" \"Брой\"\n");
    EXPECT_TRUE(Pages->Page(0));
    for (int Try = 0; Try < 2; ++Try)
        EXPECT_THROW(Pages->Count(), EError);
}
