#include "Src/orders/catalogues/ServiceRows.h"

#include "Library/exchange/XMLNodes.h"
#include "Library/exchange/XMLValues.h"

#include <algorithm>

TServiceRows::TServiceRows(const TXMLNode* Root, const QString& Item, const std::vector<TRowValue>& Values)
    : TRowReader(Item), FValues(Values)
{
    for (const TXMLNode& Node : Root->ChildNodes())
        if (Node.Name() == Item)
            FRows.push_back({&Node, nullptr});
}

TServiceRows::TServiceRows(const TXMLNode* Root, const QString& Item, const QString& List,
                           const QString& Inner, const std::vector<TRowValue>& Values)
    : TRowReader(Inner), FValues(Values)
{
    for (const TXMLNode& Outer : Root->ChildNodes())
        if (const TXMLNode* Found = Outer.Name() == Item ? XMLFindChildNode(List, &Outer) : nullptr)
            for (const TXMLNode& Node : Found->ChildNodes())
                if (Node.Name() == Inner)
                    FRows.push_back({&Node, &Outer});
}

QString TServiceRows::Found(const char* From) const
{
    const TItem& Item = FRows[FNo - 1];
    for (const TXMLNode* Node : {Item.Node, Item.Outer}) {
        if (const TXMLAttribute* Attribute = XMLFindAttributeNode(From, Node))
            return Attribute->Value.trimmed();
        if (const TXMLNode* Child = XMLFindChildNode(From, Node))
            return Child->Text().trimmed();
    }
    return {};
}

QString TServiceRows::Text(const char* From) const
{
    QString Text = Found(From);
    if (QByteArrayView(From).endsWith("PZN") && Text.size() > 1)
        Text.chop(1); // removes the check digit behind the code
    const auto Value =
        std::ranges::find_if(FValues, [From](const TRowValue& Each) { return !qstrcmp(Each.From, From); });
    switch (Value->Kind) {
    case vkFlag:
        return WSXMLStrToBool(Text) ? "true" : "false";
    case vkDate:
        return Text.left(10);
    case vkInteger:
    case vkNumber:
    case vkMoney:
        return Number(Text, Value->Kind == vkInteger);
    default:
        return Text;
    }
}

QString TServiceRows::Number(QString Text, bool IsWhole) const
{
    Text.replace(',', '.');
    bool Ok = false;
    const double Number = IsWhole ? Text.toInt(&Ok) : Text.toDouble(&Ok);
    if (!Ok && !Text.isEmpty() && !IsWhole)
        Unreadable += QString("ред %1: %2").arg(FNo).arg(Text.left(40));
    return Ok && (Number != 0 || !ZeroIsNone) ? Text : QString();
}
