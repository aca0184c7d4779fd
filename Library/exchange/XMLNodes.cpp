#include "Library/exchange/XMLNodes.h"

#include <algorithm>

namespace {

const std::list<TXMLNode>& ChildrenOf(const TXMLNode* Node)
{
    static const std::list<TXMLNode> None;
    return Node ? Node->ChildNodes() : None;
}

} // namespace

int XMLCountChildNodes(const QString& Name, const TXMLNode* Node)
{
    return static_cast<int>(std::ranges::count(ChildrenOf(Node), Name, &TXMLNode::Name));
}

const TXMLNode* XMLFindChildNode(const QString& Name, const TXMLNode* Node)
{
    const auto& Children = ChildrenOf(Node);
    const auto Found = std::ranges::find(Children, Name, &TXMLNode::Name);
    return Found == Children.end() ? nullptr : &*Found;
}

const TXMLAttribute* XMLFindAttributeNode(const QString& Name, const TXMLNode* Node)
{
    if (!Node)
        return nullptr;
    const auto Found = std::ranges::find(Node->Attributes(), Name, &TXMLAttribute::Name);
    return Found == Node->Attributes().end() ? nullptr : &*Found;
}

QString XMLGetAttributeText(const QString& Name, const TXMLNode* Node)
{
    const TXMLAttribute* Attribute = XMLFindAttributeNode(Name, Node);
    return Attribute ? Attribute->Value : QString();
}

QString XMLGetChildText(const QString& Name, const TXMLNode* Node)
{
    const TXMLNode* Child = XMLFindChildNode(Name, Node);
    return Child ? Child->Text() : QString();
}

QStringList GetXMLChildTexts(const TXMLNode* Node)
{
    QStringList Result;
    for (const TXMLNode& Child : ChildrenOf(Node))
        Result += Child.Text();
    return Result;
}

QString GetXMLChildTextAt(const TXMLNode* Node, int Index)
{
    const auto& Children = ChildrenOf(Node);
    return Index < 0 || Index >= std::ssize(Children) ? QString()
                                                      : std::next(Children.begin(), Index)->Text();
}

void SetXMLIntAttribute(TXMLNode* Node, const QString& Name, qint64 Number)
{
    Node->SetAttribute(Name, QString::number(Number));
}

void SetXMLStrAttribute(TXMLNode* Node, const QString& Name, const QString& Text)
{
    Node->SetAttribute(Name, Text);
}
