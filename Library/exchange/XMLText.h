#pragma once

#include <QString>
#include <QStringList>

#include <functional>

// XML as plain text: for short replies, and for exchanges whose texts no parser would take. Tags are found by
// their text, in upper or lower case, and only when they carry no attributes. What isn't there reads as
// empty. Whole documents are better read with Platform/xml/XMLDocument.h.

QString XMLOpenTag(const QString& Name);
QString XMLCloseTag(const QString& Name);
QString XMLOpenTagAttrs(const QString& Name, const QString& Attributes);
QString XMLEmptyTagAttrs(const QString& Name, const QString& Attributes);
QString XMLElement(const QString& Value, const QString& Name, bool Escape);
QStringList XMLListElement(const QString& OuterName, const QString& InnerName, const QStringList& Items);

QString XMLEscape(const QString& Text);
QString XMLUnescape(QString Text);
inline constexpr auto& XMLEscapeText = XMLEscape;

// Positions count from 1; 0 when there is none.
qsizetype PosNoCase(QStringView Part, QStringView Text);
qsizetype TagLastCharPos(QChar Char, QStringView Text);

// Between the first opening and the first closing tag.
QString GetXMLTagText(QStringView Text, const QString& Name);

// This is how to walk through elements of one name: take the text of the first, skip it, go on with the rest.
QString SkipXMLElement(QStringView Text, const QString& Name);
QString TrimToTags(QStringView Text);
int CountXMLTags(QStringView Text, const QString& Name);

// Calls Visit with the text of every element of the name. A long list is walked once. An element within
// another one of that name shows that a closing tag is lost, and raises EConvertError.
void ForEachXMLElement(QStringView Text, const QString& Name,
                       const std::function<void(QStringView Element)>& Visit);

// The texts of the items inside the first container.
QStringList GetXMLTagTextList(QStringView Text, const QString& ContainerName, const QString& ItemName);

// name="value" pairs into two lists of one length.
void ParseXMLAttributes(QStringView Text, QStringList& Names, QStringList& Values);

// Reads the attributes and the content of the first element with the name.
void ParseXMLElementAttrs(QStringView Text, const QString& Name, QStringList& Names, QStringList& Values,
                          QString& Content);
