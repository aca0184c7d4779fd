#pragma once

#include "Src/core/files/KeptWork.h"

// The file from which an unfinished document is resumed. It can't go in the same step as the document is
// committed, and resuming one that was would move its goods a second time. So the commit notes the file's
// digest, and the note stays until the file is gone.

void NoteSavedFile(const QString& FileName, int DocumentNo); // inside the unit that stores the document

// The document's number when it was committed right before the break, else 0. Then the user is told it in the
// message, and the file goes.
int NumberOfSaved(TKeptWork& Kept, const QString& Message);

void DropRecoverFile(TKeptWork& Kept);
