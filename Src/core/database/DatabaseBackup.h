#pragma once

#include <QDateTime>

// Saves the whole database while everybody goes on working. The file is written by the server, on its
// computer.

// Without a name the user chooses one; false when he gives up.
bool BackupDatabase(const QString& FileName = {});

// The user chooses the name, and is told when it is done.
void BackupDatabaseByHand();

// The newest backup of the pharmacy, the daily ones of the workstations included; null when there is none.
QDateTime GetLastBackupTime();

// Before something that can't be undone: true when there is a backup, or when it failed and the user, who was
// told why, goes on without one.
bool BackupOrConsent(const QString& ProposedName, const QString& LossWarning, const QString& RefusalMessage);
