#pragma once

#include "Platform/files/FileAccess.h"

#include <QByteArray>
#include <QString>

#include <functional>
#include <optional>

class QFile;
class QIODevice;

// Opens a file that must be there. Failures of these routines name the file and what the system says of it.
void OpenForReading(QFile& File);
QByteArray ReadFile(const QString& FileName);

// Writes a new file in place of an old one. It is made beside it and takes its name only when Write has
// returned and all is on the disk; after a failure the old file is as it was.
void WriteFile(const QString& FileName, const std::function<void(QIODevice&)>& Write,
               const std::optional<TFileAccess>& Access = {});

// For a new file that shall be renamed or go again: its name and an ending that no other file has.
QString FreeNameBeside(const QString& FileName);

// Gives the new file the name of the old one, which goes. Answers why that can't be done, or nothing.
QString PutInPlaceOf(const QString& Old, const QString& New);

// Also one that a virus scanner is just reading.
void RemoveFile(const QString& FileName);

// The name without the characters that a file name can't hold.
QString SafeFileName(QString Name);

// Raises when the target doesn't take every byte.
void WriteAll(QIODevice& Target, QByteArrayView Bytes);
