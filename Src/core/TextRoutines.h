#pragma once

#include <QStringList>

// The place of the text, from 0; -1 when it isn't there.
int IndexOfText(const QStringList& Texts, const QString& Text, bool CaseSensitive);
inline bool TextInArray(const QStringList& Texts, const QString& Text)
{
    return Texts.contains(Text, Qt::CaseInsensitive);
}

// Does the list hold a file of the same name, in whatever folder?
bool FileNameInList(const QString& Path, const QStringList& Paths);

// What a code, a name or something else consists of: 1 digits
// and hyphens only, 0 none of them, 2 a mixture or nothing.
int ClassifyNumericText(const QString& Text);

// Addresses of a private network 10.x.x.x are reached through another port.
bool IsNotNet10Address(const QString& Address);

// What the quick search knows of a setting or a menu item.
QString CleanCaption(QString Caption); // "&Печат:" is found as "Печат"

// What stands between the first opening and the first closing tag of an element without attributes, as it is.
QString ExtractXMLTagText(QStringView Text, const QString& Name,
                          Qt::CaseSensitivity LetterCase = Qt::CaseSensitive);
