#pragma once

#include "Library/messages/WaitForm.h"
#include "Src/maker/patches/PatchCommands.h"

#include <QStringList>
#include <QTemporaryDir>

#include <optional>

class TXMLDocument;

// Applies the maker's patches to the database and the program's files. What a patch changes in the database,
// it changes wholly or not at all, and TVN_AUTO_PATCHER tells what became of it.
class TAutoPatcher {
public:
    TAutoPatcher();

    // The published patches that this database lacks.
    QStringList GetPendingUpdates(const QStringList& Published);

    // Applies patches in this order. When one has changed something, all workstations hear of it. Raises only
    // what the user has to know: others are in the way, or the database had to go back to its backup.
    void ApplyUpdates(const QStringList& Names);
    const QStringList& Failures() const { return FFailures; } // which of them didn't succeed, and why

private:
    enum class TReach { Nothing, Data, Schema };

    bool ApplyUpdate(const QString& Name);
    TXMLDocument FetchPatch(const QString& Name);
    bool IsForThisProgram(const TXMLNode& Script);
    TReach Examine(const TXMLNode& Script);
    void RunCommands(const TXMLNode& Script);
    void ChangeData(const QString& Name, const TXMLNode& Script);
    void ChangeSchema(const QString& Name, const TXMLNode& Script);
    void UndoFiles();

    QTemporaryDir FWorkFolder;
    TPatchRun FPatch;
    std::optional<TDVExecWaitForm> FWait; // shown while it applies patches
    bool FHasClosedAll = false;
    QStringList FFailures;
};

// Applies the patches that are published for this program and
// that the database lacks. Raises when one can't be applied.
void ApplyAllPatches();
