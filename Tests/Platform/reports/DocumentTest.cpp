#include "Platform/reports/Barcode.h"
#include "Platform/reports/LayoutLine.h"
#include "Platform/reports/ReportFiles.h"
#include "Tests/Platform/reports/PrintedReport.h"

using testing::ElementsAre;

TEST_F(PrintedReport, ADocumentPlacesItsParts)
{
    Lines.AppendRow({"ОРИГИНАЛ", "", 1, {}});
    Lines.AppendRow({"", "", 2, {}});
    Variables = {
        {"Client", "Здраве ООД"}, {"Date", QDate(2026, 3, 1)}, {"IsTaxed", "F"}, {"Sum", Currency(5)}};
    const auto Pages = Print(R"(
paper A5 landscape margins 5
variable Remark "няма"
variable Client "никой"
bottom
    "Стр. {page}"
each Lines newpage
    beside
        box
            "Клиент: {Client}"
        "{Date} г., {Date:mm.yyyy}"
    "{KIND}" when KIND
    "С ДДС" when IsTaxed
    "Бележка:" 30 "{Remark}" "{Missing}{Lines.QUANTITY:00}" 20   # remark
    together
        form 30
            10 5 "Сума {Sum}" 40 turned 90
)");
    EXPECT_EQ(Text(*Pages),
              "01.03.2026 г., 03.2026\nКлиент: Здраве ООД\nОРИГИНАЛ\nБележка:|няма|01\nСума 5,00\nСтр. 1");
    EXPECT_EQ(Text(*Pages, 1),
              "01.03.2026 г., 03.2026\nКлиент: Здраве ООД\nБележка:|няма|02\nСума 5,00\nСтр. 1")
        << "every row is a document of its own";
    EXPECT_EQ(Pages->Count(), 2);
    EXPECT_EQ(Pages->CountText(*Pages->Page(1)), "1");
    EXPECT_EQ(Pages->PaperSize(), QSizeF(210, 148));
    EXPECT_THAT(Pages->Missing(), ElementsAre("Missing"));

    const TPageText& Turned = Pages->Page(0)->Blocks[3].Block->Texts[0];
    EXPECT_GT(Turned.Place.height(), Turned.Place.width());
}

TEST_F(PrintedReport, ABlankHasABoxForEachLetter)
{
    const auto Pages = Print("form 30\n 10 5 \"2026\" spaced 5\n");
    const std::vector<TPageText>& Letters = Pages->Page(0)->Blocks[0].Block->Texts;
    ASSERT_EQ(Letters.size(), 4u);
    EXPECT_EQ(Letters[3].Text, "6");
    EXPECT_EQ(Letters[3].Place.left(), 25);
}

TEST_F(PrintedReport, WhatStaysTogetherBeginsAPage)
{
    const QString Lines = "    \"a\"\n    \"b\"\n";
    EXPECT_EQ(Text(*Print("paper 80x60 margins 5\nspace 42\ntogether\n" + Lines), 1), "a\nb");
    EXPECT_EQ(Text(*Print("paper 80x60 margins 5\nspace 42\n" + QString(Lines).replace("    ", "")), 1), "b");
}

TEST_F(PrintedReport, WithoutDataThePageIsBlank)
{
    Data.Pipelines.clear();
    const auto Pages = Print("list Lines\n NAME \"Име\" sum\n");
    EXPECT_EQ(Text(*Pages), "Име");
    EXPECT_THAT(Pages->Missing(), ElementsAre("Lines"));
    EXPECT_EQ(Text(*Print("\"Чай \"\"Мента\"\"\" \"\"\"\"")), "Чай \"Мента\"|\"");
    EXPECT_EQ(Print("")->Count(), 1);
}

TEST(ReportLayout, NamesTheLineThatIsWrong)
{
    const struct {
        int Line;
        const char* Text;
        const char* Says;
    } Cases[] = {
        {2, "\nlsit Lines", "lsit"},
        {1, "list Lines", "колони"},
        {3, "list Lines\n NAME \"Име\"\n PRICE \"Цена\" tweny", "tweny"},
        {2, "# remark\n\"Цена", "кавичка"},
        {1, "\"Цена {PRICE\"", "}"},
        {3, "box\n  \"a\"\n \"b\"", "не започва"},
        {1, "paper A9", "A9"},
        {1, "paper A5 margins 90", "място"},
        {1, "paper 80x20", "място"},
        {2, "form\n 10 \"Име\"", "отгоре"},
        {1, "picture \"{LOGO}\"", "40x15"},
        {1, "\"a\" when", "условие"},
        {1, "paper A5 when X", "условие"},
    };
    for (const auto& [Line, Text, Says] : Cases)
        try {
            TReportLayout::Read(Text);
            ADD_FAILURE() << Text;
        } catch (const ELayoutError& Error) {
            EXPECT_EQ(Error.Line, Line) << Text;
            EXPECT_TRUE(Error.Message().contains(Says)) << qPrintable(Error.Message());
        }
}

TEST(Barcode, DrawsTheStripesOfTheStandards)
{
    const auto Stripes = [](const TBars& Bars) {
        QString Text;
        for (const bool Black : Bars)
            Text += Black ? '1' : '0';
        return Text;
    };
    const QString Ean =
        "10100010110100111011001100100110111101001110101010110011011011001000010101110010011101000100101";
    EXPECT_EQ(Stripes(Ean13Bars("5901234123457")), Ean);
    EXPECT_EQ(Stripes(Ean13Bars("590123412345")), Ean) << "the check digit is added";
    for (const char* Wrong : {"5901234123458", "59012341", "590123412345A", ""})
        EXPECT_TRUE(Ean13Bars(Wrong).empty()) << Wrong;

    const auto Widths = [](const TBars& Bars) {
        QString Text;
        for (size_t At = 0, Start = 0; At <= Bars.size(); ++At)
            if (At == Bars.size() || Bars[At] != Bars[Start]) {
                Text += QString::number(At - Start);
                Start = At;
            }
        return Text;
    };
    EXPECT_EQ(Widths(Code128Bars("1234")), "211232"
                                           "112232"
                                           "131123"
                                           "121241"
                                           "2331112");
    EXPECT_EQ(Widths(Code128Bars("A")), "211214"
                                        "111323"
                                        "131123"
                                        "2331112");
    EXPECT_TRUE(Code128Bars("Чай").empty());
}
