#include "Src/maker/patches/PatchXML.h"

#include "Library/exchange/XMLNodes.h"

#include <QLocale>

std::vector<const TXMLNode*> ElementsOf(const TXMLNode& Parent)
{
    std::vector<const TXMLNode*> Result;
    for (const TXMLNode& Child : Parent.ChildNodes())
        if (Child.IsElement())
            Result.push_back(&Child);
    return Result;
}

std::vector<const TXMLNode*> ElementsOf(const TXMLNode& Parent, const char* Name)
{
    auto Result = ElementsOf(Parent);
    std::erase_if(Result, [Name](const TXMLNode* Child) {
        return Child->Name().compare(QLatin1String(Name), Qt::CaseInsensitive) != 0;
    });
    return Result;
}

std::optional<QString> AttributeOf(const TXMLNode& Element, const char* Name)
{
    const TXMLAttribute* Found = XMLFindAttributeNode(Name, &Element);
    return Found ? std::optional(Found->Value) : std::nullopt;
}

void RefuseNode(const TXMLNode& Element)
{
    throw EError("Unknown Node: " + Element.Name());
}

template <typename T>
static T Read(const QString& Text, T Value, bool IsRead)
{
    if (!IsRead)
        throw EConvertError("„" + Text + "“ не е число.");
    return Value;
}

qint64 ScriptInteger(const QString& Text)
{
    bool IsRead = false;
    const qint64 Value = Text.trimmed().toLongLong(&IsRead);
    return Read(Text, Value, IsRead);
}

double ScriptNumber(const QString& Text)
{
    bool IsRead = false;
    const double Value = Text.trimmed().replace(',', '.').toDouble(&IsRead);
    return Read(Text, Value, IsRead);
}

bool ScriptTruth(const QString& Text)
{
    const QString Word = Text.trimmed().toLower();
    return Word == "true" || (Word != "false" && ScriptNumber(Word) != 0);
}
