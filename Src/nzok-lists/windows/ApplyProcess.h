#pragma once

#include "Src/nzok-lists/files/UpdateFile.h"

class TNZOKUpdateProcessForm;

// Applies lists one after the other, after a backup. The window shows each
// step, and a folder of this run keeps copies of the files with a log. When
// one fails it stops and answers false; lists that were applied before stay.
bool ApplyNZOKUpdateFiles(const std::vector<TNZOKUpdateFile>& Files, TNZOKUpdateProcessForm& Window);

void StartFundHistoryManager();
bool MayStartFundHistoryManager();
