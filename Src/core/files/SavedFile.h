#pragma once

#include "Src/core/files/KeptWork.h"

// The file from which an unfinished document is resumed can't be deleted in the same step as the document is
// committed, and resuming a committed one would move its goods a second time. So the commit notes the file's
// digest, and the note stays until the file is gone.

void NoteSavedFile(const QString& FileName, int DocumentNo); // inside the unit that stores the document

// The number of the document in the file when it was committed right before the break, else 0. Then the
// message tells the user that number, and the file is deleted.
int NumberOfSaved(TKeptWork& Kept, const QString& Message);

void DropRecoverFile(TKeptWork& Kept);
