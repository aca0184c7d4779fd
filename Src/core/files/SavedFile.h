#pragma once

#include "Src/core/files/KeptWork.h"

// The file from which an unfinished document is resumed. It can't go in the same step as the document is
// committed, and resuming one that was would move its goods a second time. So the commit notes the file's
// digest, and the note stays until the file is gone.

void NoteSavedFile(const QString& FileName, int DocumentNo); // inside the unit that stores the document

// Whether that was committed right before the break. Then the user is told, with the document's number in the
// message, and the file goes.
bool IsSavedAlready(TKeptWork& Kept, const QString& Message);

void DropRecoverFile(TKeptWork& Kept);
