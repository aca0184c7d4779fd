#include "Library/exchange/XMLDocuments.h"
#include "Library/exchange/XMLNodes.h"
#include "Library/exchange/XMLText.h"
#include "Library/exchange/XMLValues.h"
#include "Platform/values/Errors.h"

#include <QBuffer>

#include <gtest/gtest.h>

TEST(XMLText, FindsTheFirstElementInAnyCase)
{
    const struct {
        const char* Text;
        const char* Found;
    } Cases[] = {{"<a><ERROR_CODE>E1</error_Code></a>", "E1"},
                 {"x</error_code>", ""},
                 {"</error_code><error_code>E1</error_code>", ""},
                 {"<error_code>E1", ""},
                 {"<error_code>1</error_code><error_code>2</error_code>", "1"}};
    for (const auto& Case : Cases)
        EXPECT_EQ(GetXMLTagText(QString(Case.Text), "error_code"), Case.Found) << Case.Text;
}

TEST(XMLText, WalksThroughElements)
{
    const QString Text = "<o><l><i>а</i>,\n<i></i> <I>c</I></l><i>outside</i></o>";
    EXPECT_EQ(GetXMLTagTextList(Text, "l", "i"), QStringList({"а", "", "c"}));
    EXPECT_EQ(CountXMLTags(Text, "i"), 4);
    EXPECT_EQ(SkipXMLElement(Text, "i"), "<i></i> <I>c</I></l><i>outside</i></o>");
    for (const char* Cut : {"<i>1", "<i><i>", "<i>1<i>2</i>", "<i>1</i><i>2"}) // lists that were cut off
        EXPECT_THROW(CountXMLTags(QString(Cut), "i"), EConvertError) << Cut;
    EXPECT_EQ(XMLListElement("l", "i", {"а", "<"}), QStringList({"<l>", "<i>а</i>", "<i><</i>", "</l>"}));
}

TEST(XMLText, ReadsAttributes)
{
    QStringList Names, Values;
    QString Content;
    ParseXMLElementAttrs(QString("<items><item no = \"1\"\n name=\"a=b\" broken=>text</item></items>"),
                         "item", Names, Values, Content);
    EXPECT_EQ(Names, QStringList({"no", "name"}));
    EXPECT_EQ(Values, QStringList({"1", "a=b"}));
    EXPECT_EQ(Content, "text");
    ParseXMLElementAttrs(QString("<items/>"), "item", Names, Values, Content);
    EXPECT_TRUE(Names.isEmpty() && Values.isEmpty() && Content.isEmpty());
}

TEST(XMLText, EscapesAllButTheApostrophe)
{
    EXPECT_EQ(XMLElement("\"O'Neil\" <&>", "n", true), "<n>&quot;O'Neil&quot; &lt;&amp;&gt;</n>");
}

TEST(XMLNodes, MissingNodesReadAsEmpty)
{
    const TXMLDocument Reply = StringToXMLDocument("<r><row><c>1</c><!-- --><c id='x'>2</c></row></r>");
    const TXMLNode* Row = XMLFindChildNode("row", Reply.Root());
    EXPECT_EQ(XMLCountChildNodes("c", Row), 2);
    EXPECT_EQ(XMLGetChildText("c", Row), "1");
    EXPECT_EQ(GetXMLChildTexts(Row), QStringList({"1", "", "2"}));
    EXPECT_EQ(GetXMLChildTextAt(Row, 2), "2");
    EXPECT_EQ(GetXMLChildTextAt(Row, 3), "");
    EXPECT_EQ(XMLGetAttributeText("id", &Row->ChildNodes().back()), "x");
    EXPECT_EQ(WSXMLGetAttributeText("ID", &Row->ChildNodes().back()), "");
    EXPECT_EQ(XMLGetChildText("message", XMLFindChildNode("ROW", Reply.Root())), "");
}

TEST(XMLDocuments, PackAndUnpack)
{
    TXMLDocument Reply("info");
    SetXMLIntAttribute(Reply.Root(), "status_code", -5);
    SetXMLStrAttribute(Reply.Root(), "text", "Отказ");
    QBuffer Stream;
    Stream.open(QIODevice::ReadWrite);
    XMLDocumentToCompressedStream(Reply, Stream);
    EXPECT_EQ(XMLDocumentToString(CompressedStreamToXMLDocument(Stream)), XMLDocumentToString(Reply));
    EXPECT_THROW(StringToXMLDocument("<a>"), EXMLError);
}

TEST(XMLValues, ReadNumbersFlagsAndDates)
{
    for (const auto& [Text, Value] : {std::pair(" 12,5 ", 12.5), {"12.5", 12.5}, {"-3", -3.0}})
        EXPECT_EQ(NumberIn(Text), Value) << Text;
    EXPECT_EQ(WholeIn("12.000"), 12);
    EXPECT_EQ(DateIn("2024-03-05T00:00:00"), QDate(2024, 3, 5));
    for (const char* Nothing : {"", " "})
        EXPECT_FALSE(NumberIn(Nothing) || WholeIn(Nothing) || DateIn(Nothing).isValid());
    for (const char* Text : {"abc", "1,234.5", "1 234.5", "nan", "12.50 лв.", "2024-02-30", "2024-03-051"}) {
        EXPECT_THROW(NumberIn(Text), EConvertError) << Text;
        EXPECT_THROW(WholeIn(Text), EConvertError) << Text;
        EXPECT_THROW(DateIn(Text), EConvertError) << Text;
        EXPECT_FALSE(OrNone(NumberIn, Text)) << Text;
    }
    for (const char* Text : {"12.5", "99999999999"})
        EXPECT_THROW(WholeIn(Text), EConvertError) << Text;
    for (const auto& [Text, Value] : {std::pair("true", true), {"1", true}, {"yes", false}, {"", false}})
        EXPECT_EQ(WSXMLStrToBool(Text), Value) << Text;

    const QDateTime Moment(QDate(2024, 3, 5), QTime(14, 7, 9));
    EXPECT_EQ(WSXMLStrToDateTime("2024-03-05T14:07:09"), Moment);
    for (const char* Text : {"", "2024-03-05", "2024-02-30T14:07:09", "2024-03-05T25:00:00"})
        EXPECT_TRUE(WSXMLStrToDateTime(Text).isNull()) << Text;

    EXPECT_EQ(StrToDateDMY(DateToStrDMY(Moment.date())), Moment.date());
    for (const char* Text : {"", "30.02.2024", "2024-03-05"})
        EXPECT_THROW(StrToDateDMY(Text), EConvertError) << Text;
}
