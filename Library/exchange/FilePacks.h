#pragma once

#include "Library/exchange/ZlibStreams.h"

#include <QStringList>

// Files packed into one: downloaded updates, fund lists, patches. A pack keeps each file's bare name, its
// size and its bytes as a zlib stream; a pack of several files begins with their count.

void PackFiles(const QStringList& FileNames, const QString& PackName); // no files, no pack
void PackFile(const QString& FileName, const QString& PackName);

// Writes over files of the same names. A pack that names anything but plain files of that folder is refused.
void UnpackFiles(const QString& PackName, const QString& Folder);

// The pack of one file without a count, whose name on unpacking is the caller's.
void PackSingleFile(const QString& FileName, const QString& PackName, TCompressionLevel Level);
void UnpackSingleFile(const QString& PackName, const QString& FileName);
