#include "Library/exchange/XMLText.h"

#include "Platform/values/Errors.h"

namespace {

// A long list is walked without copying its rest for every item.
QStringView TagText(QStringView Text, const QString& Name)
{
    const QString OpenTag = XMLOpenTag(Name);
    const qsizetype Open = Text.indexOf(OpenTag, 0, Qt::CaseInsensitive);
    const qsizetype Close = Text.indexOf(XMLCloseTag(Name), 0, Qt::CaseInsensitive);
    if (Open < 0 || Close < Open)
        return {};
    return Text.sliced(Open + OpenTag.size(), Close - Open - OpenTag.size());
}

QStringView Trimmed(QStringView Text)
{
    const qsizetype First = Text.indexOf('<');
    const qsizetype Last = Text.lastIndexOf('>');
    return First < 0 || Last < First ? QStringView() : Text.sliced(First, Last - First + 1);
}

QStringView Skipped(QStringView Text, const QString& Name)
{
    const QString CloseTag = XMLCloseTag(Name);
    const qsizetype Close = Text.indexOf(CloseTag, 0, Qt::CaseInsensitive);
    return Close < 0 ? QStringView() : Trimmed(Text.sliced(Close + CloseTag.size()));
}

// Where the opening tag of the name begins: "<item" does not open "<items>".
qsizetype FindOpening(QStringView Text, const QString& Name)
{
    const QString Start = "<" + Name;
    for (qsizetype At = 0; (At = Text.indexOf(Start, At, Qt::CaseInsensitive)) >= 0; ++At) {
        const QStringView Rest = Text.sliced(At + Start.size());
        if (!Rest.isEmpty() && (Rest[0].isSpace() || Rest[0] == '>' || Rest[0] == '/'))
            return At;
    }
    return -1;
}

} // namespace

QString XMLOpenTag(const QString& Name)
{
    return "<" + Name + ">";
}

QString XMLCloseTag(const QString& Name)
{
    return "</" + Name + ">";
}

QString XMLOpenTagAttrs(const QString& Name, const QString& Attributes)
{
    return "<" + Name + " " + Attributes + ">";
}

QString XMLEmptyTagAttrs(const QString& Name, const QString& Attributes)
{
    return "<" + Name + " " + Attributes + " />";
}

QString XMLElement(const QString& Value, const QString& Name, bool Escape)
{
    return XMLOpenTag(Name) + (Escape ? XMLEscape(Value) : Value) + XMLCloseTag(Name);
}

QStringList XMLListElement(const QString& OuterName, const QString& InnerName, const QStringList& Items)
{
    QStringList Lines{XMLOpenTag(OuterName)};
    for (const QString& Item : Items)
        Lines += XMLElement(Item, InnerName, false);
    return Lines << XMLCloseTag(OuterName);
}

QString XMLEscape(const QString& Text)
{
    return Text.toHtmlEscaped();
}

QString XMLUnescape(QString Text)
{
    return Text.replace("&lt;", "<")
        .replace("&gt;", ">")
        .replace("&quot;", "\"")
        .replace("&apos;", "'")
        .replace("&amp;", "&");
}

qsizetype PosNoCase(QStringView Part, QStringView Text)
{
    return Part.isEmpty() ? 0 : Text.indexOf(Part, 0, Qt::CaseInsensitive) + 1;
}

qsizetype TagLastCharPos(QChar Char, QStringView Text)
{
    return Text.lastIndexOf(Char) + 1;
}

QString GetXMLTagText(QStringView Text, const QString& Name)
{
    return TagText(Text, Name).toString();
}

QString SkipXMLElement(QStringView Text, const QString& Name)
{
    return Skipped(Text, Name).toString();
}

QString TrimToTags(QStringView Text)
{
    return Trimmed(Text).toString();
}

void ForEachXMLElement(QStringView Text, const QString& Name, const std::function<void(QStringView)>& Visit)
{
    const QString OpenTag = XMLOpenTag(Name), CloseTag = XMLCloseTag(Name);
    for (qsizetype Open; (Open = Text.indexOf(OpenTag, 0, Qt::CaseInsensitive)) >= 0;) {
        const qsizetype Close = Text.indexOf(CloseTag, 0, Qt::CaseInsensitive), From = Open + OpenTag.size();
        const QStringView Element = Close < From ? QStringView() : Text.sliced(From, Close - From);
        if (Close < From || Element.contains(OpenTag, Qt::CaseInsensitive))
            throw EConvertError("Данните са повредени: на елемент „" + Name + "“ липсва краят.");
        Visit(Element);
        Text = Trimmed(Text.sliced(Close + CloseTag.size()));
    }
}

int CountXMLTags(QStringView Text, const QString& Name)
{
    int Result = 0;
    ForEachXMLElement(Text, Name, [&](QStringView) { ++Result; });
    return Result;
}

QStringList GetXMLTagTextList(QStringView Text, const QString& ContainerName, const QString& ItemName)
{
    QStringList Result;
    ForEachXMLElement(TagText(Text, ContainerName), ItemName,
                      [&](QStringView Item) { Result += Item.toString(); });
    return Result;
}

void ParseXMLAttributes(QStringView Text, QStringList& Names, QStringList& Values)
{
    Names.clear();
    Values.clear();
    for (qsizetype Equals; (Equals = Text.indexOf('=')) >= 0;) {
        const qsizetype Open = Text.indexOf('"', Equals);
        const qsizetype Close = Open < 0 ? -1 : Text.indexOf('"', Open + 1);
        if (Close < 0)
            return;
        Names += Text.first(Equals).trimmed().toString();
        Values += Text.sliced(Open + 1, Close - Open - 1).toString();
        Text = Text.sliced(Close + 1);
    }
}

void ParseXMLElementAttrs(QStringView Text, const QString& Name, QStringList& Names, QStringList& Values,
                          QString& Content)
{
    Names.clear();
    Values.clear();
    Content.clear();
    const qsizetype Open = FindOpening(Text, Name);
    const qsizetype Close = Text.indexOf(XMLCloseTag(Name), 0, Qt::CaseInsensitive);
    if (Open < 0 || Close < Open)
        return;
    const QStringView Element = Text.first(Close).sliced(Open + 1 + Name.size());
    const qsizetype TagEnd = Element.indexOf('>');
    ParseXMLAttributes(Element.first(qMax<qsizetype>(TagEnd, 0)), Names, Values);
    Content = Element.sliced(TagEnd + 1).toString();
}
