#pragma once

#include "Platform/xml/XMLDocument.h"

#include <optional>
#include <vector>

// Reading the maker's lists and scripts: names of elements
// in any letter case, texts without blanks around them.

std::vector<const TXMLNode*> ElementsOf(const TXMLNode& Parent);
std::vector<const TXMLNode*> ElementsOf(const TXMLNode& Parent, const char* Name);
std::optional<QString> AttributeOf(const TXMLNode& Element, const char* Name);
[[noreturn]] void RefuseNode(const TXMLNode& Element);

// Values as scripts write them, the same on every computer; these raise EConvertError.
qint64 ScriptInteger(const QString& Text);
double ScriptNumber(const QString& Text);
bool ScriptTruth(const QString& Text); // True, False or a number
