#pragma once

#include "Platform/xml/XMLDocument.h"

class QIODevice;

// Documents as texts and streams. Reading raises EXMLError when the text is not well-formed.

// The encoding is the one that the text declares.
TXMLDocument XMLLoadFromString(const QByteArray& Text);
TXMLDocument WSXMLLoadFromFile(const QString& FileName);
inline constexpr auto& WSXMLLoadFromString = XMLLoadFromString;

// The text is UTF-8, whatever it declares.
TXMLDocument StringToXMLDocument(const QByteArray& Text);
inline constexpr auto& LoadXMLDocumentFromText = StringToXMLDocument;

QString XMLDocumentToString(const TXMLDocument& Document);
void XMLDocumentToStream(const TXMLDocument& Document, QIODevice& Stream);

// Packed as in SizedPacking.h: how replies are kept in the
// database. Reading begins at the start of the stream.
void XMLDocumentToCompressedStream(const TXMLDocument& Document, QIODevice& Stream);
TXMLDocument CompressedStreamToXMLDocument(QIODevice& Stream);
