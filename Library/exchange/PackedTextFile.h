#pragma once

#include <QStringList>

// The lines of a text that PackSingleFile has packed, in UTF-8 or Windows-1251. It is unpacked beside the
// pack, as a file of the same name with the extension .xml.
QStringList LoadPackedTextFile(const QString& PackName, bool DeleteAfterLoad);
