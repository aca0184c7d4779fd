#pragma once

#include <QString>

// Deletes all but the five newest backups of a series, whose names are a moment in the pattern, with ".gbk"
// or
// ".zip" behind it. Other files are neither counted nor deleted. For after a new one is known to be good.
void DeleteOldBackups(const QString& Folder, const QString& Pattern);
