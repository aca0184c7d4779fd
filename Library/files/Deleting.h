#pragma once

#include <QString>

// Files are deleted for good, read-only ones too. Masks know * and ?.

bool DeleteFileForced(const QString& FileName);

// The folder with all that is in it. It stops at the first thing that cannot go and then answers false. A
// link to another folder is removed, what it leads to stays.
bool DeleteDirectoryTree(const QString& Folder);

// The files of a folder that match, except hidden and system ones; true also when there are none. Stops at
// the first that cannot go.
bool DeleteFilesByMask(const QString& Folder, const QString& Mask);

// Every file that matches folder and mask in one, as far as they can be deleted: for clearing up, where a
// file in use doesn't matter.
void DeleteFilesByPathMask(const QString& PathMask);
