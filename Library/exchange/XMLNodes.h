#pragma once

#include "Platform/xml/XMLNode.h"

#include <QStringList>

// Looking around in a parsed document. Names are matched exactly; the first element of a name counts. A
// missing node is a null pointer, and null has neither children nor text, so that questions can be chained:
//
//     XMLGetChildText("message", XMLFindChildNode("response_info", Reply.Root()))
int XMLCountChildNodes(const QString& Name, const TXMLNode* Node);
const TXMLNode* XMLFindChildNode(const QString& Name, const TXMLNode* Node);
const TXMLAttribute* XMLFindAttributeNode(const QString& Name, const TXMLNode* Node);
QString XMLGetAttributeText(const QString& Name, const TXMLNode* Node);
QString XMLGetChildText(const QString& Name, const TXMLNode* Node);

// These read all child nodes, whatever their names.
QStringList GetXMLChildTexts(const TXMLNode* Node);
QString GetXMLChildTextAt(const TXMLNode* Node, int Index);

void SetXMLIntAttribute(TXMLNode* Node, const QString& Name, qint64 Number);
void SetXMLStrAttribute(TXMLNode* Node, const QString& Name, const QString& Text);

// Second names for the same; the program itself doesn't use them.
inline constexpr auto& WSXMLCountChildNodes = XMLCountChildNodes;
inline constexpr auto& WSXMLFindChildNode = XMLFindChildNode;
inline constexpr auto& WSXMLFindAttribute = XMLFindAttributeNode;
inline constexpr auto& WSXMLGetAttributeText = XMLGetAttributeText;
inline constexpr auto& WSXMLGetChildText = XMLGetChildText;
