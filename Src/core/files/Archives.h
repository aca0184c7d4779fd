#pragma once

#include <QString>

// Unpacks any kind of archive, over what is in the folder already. With a limit it stops as soon as the
// folder's files are larger together.
enum class TArchiveFolders { Kept, Dropped };
bool ExtractArchive(const QString& Archive, const QString& Folder, const QString& Password = {},
                    TArchiveFolders Folders = TArchiveFolders::Kept, qint64 SizeLimit = 0);
bool PackArchive(const QString& FileName, const QString& Archive); // of the kind that its ending says
