#pragma once

#include "Src/maker/patches/PatchVariables.h"

#include <functional>
#include <vector>

class TXMLNode;

// One patch while it is applied.
struct TPatchRun {
    TPatchVariables Variables;
    QString SavedFiles;                       // a folder for the files that the patch has replaced
    std::vector<std::function<void()>> Undos; // for the files; the database goes back by itself
};

// A command that a patch may hold. Check refuses what this program doesn't understand, before anything runs.
struct TPatchCommand {
    const char* Name;
    void (*Check)(const TXMLNode& Command);
    void (*Run)(const TXMLNode& Command, TPatchRun& Patch);
};

const TPatchCommand& FindPatchCommand(const TXMLNode& Command);

// Does it change tables and procedures? Those can't be used before they are committed, and then no rollback
// undoes them. Raises for a script that is missing or would end our unit of work.
bool ChangesSchema(const TXMLNode& Command, const TPatchVariables& Variables);
