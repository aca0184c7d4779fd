#pragma once

#include "Src/nzok-lists/files/UpdateFile.h"

class TNZOKUpdateProcessForm;

// Applies lists one after the other, with a backup before the first. Each step stands in the window, and
// beside copies of the files in a folder of this process. It stops at the first that fails and answers false:
// what was applied before stays.
bool ApplyNZOKUpdateFiles(const std::vector<TNZOKUpdateFile>& Files, TNZOKUpdateProcessForm& Window);

void StartFundHistoryManager();
bool MayStartFundHistoryManager();
