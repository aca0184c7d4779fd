#include "Platform/xml/XMLNode.h"

#include <algorithm>

QString TXMLNode::Text() const
{
    if (FKind == EKind::Text)
        return FContent;
    QString Result;
    for (const TXMLNode& Child : FChildNodes)
        Result += Child.Text();
    return Result;
}

TXMLNode* TXMLNode::AddChild(const QString& Name, const QString& Text)
{
    TXMLNode& Child = FChildNodes.emplace_back(EKind::Element, Name);
    Child.AddText(Text);
    return &Child;
}

void TXMLNode::AddText(const QString& Text)
{
    if (Text.isEmpty())
        return;
    if (!FChildNodes.empty() && FChildNodes.back().FKind == EKind::Text)
        FChildNodes.back().FContent += Text;
    else
        FChildNodes.emplace_back(EKind::Text, Text);
}

void TXMLNode::AddComment(const QString& Text)
{
    FChildNodes.emplace_back(EKind::Comment, Text);
}

void TXMLNode::SetAttribute(const QString& Name, const QString& Value)
{
    const auto Old = std::ranges::find(FAttributes, Name, &TXMLAttribute::Name);
    if (Old == FAttributes.end())
        FAttributes.push_back({Name, Value});
    else
        Old->Value = Value;
}
