#include "Platform/xml/XMLWriter.h"

#include <algorithm>

namespace {

enum class EPlace { Text, Attribute };

// Line breaks and tabs of an attribute, and carriage returns anywhere, survive reading only as references.
// Other control characters can't stand in XML at all: left in, they would make the whole document unreadable.
void WriteEscaped(const QString& Value, EPlace Place, QString& Text)
{
    for (const QChar Char : Value) {
        const char16_t Code = Char.unicode();
        if (Code == '&')
            Text += "&amp;";
        else if (Code == '<')
            Text += "&lt;";
        else if (Code == '>')
            Text += "&gt;";
        else if (Code == '"' && Place == EPlace::Attribute)
            Text += "&quot;";
        else if (Code == '\r' || (Place == EPlace::Attribute && (Code == '\n' || Code == '\t')))
            Text += QString("&#%1;").arg(static_cast<int>(Code));
        else if (Code >= ' ' ? Code < 0xFFFE : Code == '\n' || Code == '\t')
            Text += Char;
    }
}

void NewLine(QString& Text, int Depth)
{
    Text += "\r\n" + QString(2 * Depth, ' ');
}

void WriteElement(const TXMLNode& Node, QString& Text, bool Indented, int Depth)
{
    Text += "<" + Node.Name();
    for (const TXMLAttribute& Attribute : Node.Attributes()) {
        Text += " " + Attribute.Name + "=\"";
        WriteEscaped(Attribute.Value, EPlace::Attribute, Text);
        Text += '"';
    }
    if (Node.ChildNodes().empty()) {
        Text += "/>";
        return;
    }
    Text += '>';
    const bool OwnLines = Indented && std::ranges::none_of(Node.ChildNodes(), [](const TXMLNode& Child) {
                              return Child.Kind() == TXMLNode::EKind::Text;
                          });
    for (const TXMLNode& Child : Node.ChildNodes()) {
        if (OwnLines)
            NewLine(Text, Depth + 1);
        WriteXML(Child, Text, OwnLines, Depth + 1);
    }
    if (OwnLines)
        NewLine(Text, Depth);
    Text += "</" + Node.Name() + ">";
}

} // namespace

void WriteXML(const TXMLNode& Node, QString& Text, bool Indented, int Depth)
{
    switch (Node.Kind()) {
    case TXMLNode::EKind::Element:
        WriteElement(Node, Text, Indented, Depth);
        break;
    case TXMLNode::EKind::Text:
        WriteEscaped(Node.Content(), EPlace::Text, Text);
        break;
    case TXMLNode::EKind::Comment:
        Text += "<!--" + Node.Content() + "-->";
        break;
    }
}
