#pragma once

#include <QString>

struct TPatchRun;

QString LocalPath(QString Path); // as scripts write it, on any system

// A file, those that match a mask, or all that is in a folder. What they replace can be had back.
void CopyWithUndo(const QString& Source, const QString& Folder, TPatchRun& Patch);
