#pragma once

#include "Platform/xml/XMLNode.h"

// Appends the node as XML text. Indented puts every element on a line of its own, but never adds blanks to an
// element that holds text.
void WriteXML(const TXMLNode& Node, QString& Text, bool Indented, int Depth = 0);
