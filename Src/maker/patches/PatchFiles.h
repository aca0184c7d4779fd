#pragma once

#include <QString>

struct TPatchRun;

QString LocalPath(QString Path); // a path of a script, which may be written for any system

// Copies a file, the files that match a mask, or everything
// in a folder. The files that are replaced can be had back.
void CopyWithUndo(const QString& Source, const QString& Folder, TPatchRun& Patch);
