#pragma once

#include <QString>

#include <list>
#include <vector>

struct TXMLAttribute {
    QString Name;
    QString Value;
};

// An element of an XML tree, or a run of text or a comment inside one.
// Children and attributes keep the order in which they were added or read. A
// node lives in its parent and stays where it is until the whole tree goes.
//
//     TXMLNode* Item = Order->AddChild("item");
//     Item->SetAttribute("code", Code);
//     Item->AddChild("quantity", "3");
class TXMLNode {
public:
    enum class EKind { Element, Text, Comment };

    TXMLNode(EKind Kind, const QString& Content) : FKind(Kind), FContent(Content) {}

    EKind Kind() const { return FKind; }
    bool IsElement() const { return FKind == EKind::Element; }
    const QString& Content() const { return FContent; } // the name of an element, else the text itself
    QString Name() const { return IsElement() ? FContent : QString(); }
    QString Text() const; // all text inside, without comments

    const std::list<TXMLNode>& ChildNodes() const { return FChildNodes; }
    std::list<TXMLNode>& ChildNodes() { return FChildNodes; }
    const std::vector<TXMLAttribute>& Attributes() const { return FAttributes; }

    TXMLNode* AddChild(const QString& Name, const QString& Text = {});
    void AddText(const QString& Text);
    void AddComment(const QString& Text);
    void SetAttribute(const QString& Name, const QString& Value);

private:
    EKind FKind;
    QString FContent;
    std::vector<TXMLAttribute> FAttributes;
    std::list<TXMLNode> FChildNodes;
};
