#pragma once

#include <QString>

// Saves the whole database while everybody goes on working. The file is written by the server, on its
// computer.

// Without a name the user chooses one; false when he gives up.
bool BackupDatabase(const QString& FileName = {});

// Before something that can't be undone: true when there is a backup, or when it failed and the user, who was
// told why, goes on without one.
bool BackupOrConsent(const QString& ProposedName, const QString& LossWarning, const QString& RefusalMessage);
