#pragma once

#include <QString>

// Deletes all but the five newest backups of a series, whose names are a moment in the pattern, with ".gbk"
// or ".zip" behind it, and what unfinished ones have left. Other files stay and don't count. For after a new
// one, in the same folder, is known to be good.
void DeleteOldBackups(const QString& NewOne, const QString& Pattern);
