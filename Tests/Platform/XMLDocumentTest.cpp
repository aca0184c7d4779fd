#include "Platform/xml/XMLDocument.h"

#include <gtest/gtest.h>

TEST(XMLDocument, KeepsOrderAndValuesThereAndBack)
{
    const QString Hard = "Аспирин \"C\" <1>&'\r\n\tкрай";
    TXMLDocument Order("order");
    for (const char* Name : {"serial", "batch", "a", "z", "code"})
        Order.Root()->SetAttribute(Name, Hard);
    Order.Root()->SetAttribute("batch", "2");
    Order.Root()->AddChild("note", Hard);
    Order.Root()->AddChild("empty");

    const TXMLDocument Read = TXMLDocument::FromBytes(Order.ToBytes());
    QStringList Names;
    for (const TXMLAttribute& Attribute : Read.Root()->Attributes()) {
        Names += Attribute.Name;
        EXPECT_EQ(Attribute.Value, Attribute.Name == "batch" ? "2" : Hard);
    }
    EXPECT_EQ(Names.join(' '), "serial batch a z code");
    EXPECT_EQ(Read.Root()->ChildNodes().front().Text(), Hard);
    EXPECT_EQ(Read.ToText(), Order.ToText());
}

TEST(XMLDocument, WritesOneElementALineWhenAsked)
{
    TXMLDocument Page("html");
    Page.Indented = true;
    TXMLNode* Cell = Page.Root()->AddChild("td");
    Cell->AddText("преди\x01 ");
    Cell->AddChild("b", "текст");
    Page.Root()->AddChild("ul")->AddChild("li");
    EXPECT_EQ(Page.ToText(), "<?xml version=\"1.0\" encoding=\"utf-8\"?>\r\n"
                             "<html>\r\n"
                             "  <td>преди <b>текст</b></td>\r\n"
                             "  <ul>\r\n"
                             "    <li/>\r\n"
                             "  </ul>\r\n"
                             "</html>");
}

TEST(XMLDocument, ReadsDeclaredEncodingsAndRefusesWhatIsNoXML)
{
    const auto TextOf = [](const QByteArray& Bytes) { return TXMLDocument::FromBytes(Bytes).Root()->Text(); };
    EXPECT_EQ(TextOf("<?xml version='1.0' encoding='Windows-1251'?><a>\xC0\xF1</a>"), "Ас");
    EXPECT_EQ(TextOf("<a> \n <b>Ас</b><!-- c --><![CDATA[<]]></a>"), "Ас<");

    QByteArray Deep;
    for (int Depth = 0; Depth < 100'000; ++Depth)
        Deep += "<a>";
    for (const QByteArray& Bytes : {QByteArray(), QByteArray("<a><b></a>"), QByteArray("<a/><b/>"), Deep,
                                    QByteArray("<!DOCTYPE a [<!ENTITY e 'x'>]><a>&e;</a>")})
        EXPECT_THROW(TXMLDocument::FromBytes(Bytes), EXMLError) << Bytes.left(20).constData();
}
