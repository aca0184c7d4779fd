#pragma once

#include <QString>
#include <QTime>

// Every workstation saves the database once a day, each at its own time. BACKUP_TASK says when and where to,
// and what became of the last time.

// This computer, by a name that it keeps.
QString GetStationID();

int GetBackupTaskID(const QString& StationID); // -1 when the station has none
int InsertBackupTask(const QString& StationID, const QString& DestFolder, QTime Time); // its number
QTime GetNextDefaultBackupTime(); // a quarter of an hour behind all others; the first station gets 10:00
QTime GetBackupTaskTime(int ID);
QString GetBackupTaskDestFolder(int ID);

// Never raises: the backup is there, whether it can be noted or not.
void RecordBackupResult(int ID, const QString& FileName);
