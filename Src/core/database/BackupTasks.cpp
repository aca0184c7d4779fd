#include "Src/core/database/BackupTasks.h"

#include "Library/system/Computer.h"
#include "Platform/db/DatabaseError.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/ProgramClock.h"

#include <QFileInfo>
#include <QSysInfo>

QString GetStationID()
{
    const QString Machine = QString::fromLatin1(QSysInfo::machineUniqueId());
    return (GetComputerNameText() + ' ' + Machine).trimmed();
}

int GetBackupTaskID(const QString& StationID)
{
    const QVariant ID = GetQueryValue("SELECT ID FROM BACKUP_TASK WHERE STATION_ID = :STATION_ID",
                                      {{"STATION_ID", StationID}});
    return ID.isNull() ? -1 : ID.toInt();
}

int InsertBackupTask(const QString& StationID, const QString& DestFolder, QTime Time)
{
    const int ID = NextID("BACKUP_TASK_ID");
    ExecSQL(R"(
        INSERT INTO BACKUP_TASK (ID, STATION_ID, BACKUP_TIME, DEST_FOLDER)
        VALUES (:ID, :STATION_ID, :BACKUP_TIME, :DEST_FOLDER))",
            {{"ID", ID}, {"STATION_ID", StationID}, {"BACKUP_TIME", Time}, {"DEST_FOLDER", DestFolder}});
    return ID;
}

QTime GetNextDefaultBackupTime()
{
    constexpr int Quarter = 15 * 60;
    const QVariant Last = GetQueryValue("SELECT MAX(BACKUP_TIME) FROM BACKUP_TASK");
    return (Last.isNull() ? QTime(9, 45) : Last.toTime()).addSecs(Quarter);
}

QTime GetBackupTaskTime(int ID)
{
    return GetQueryValue("SELECT BACKUP_TIME FROM BACKUP_TASK WHERE ID = :ID", {{"ID", ID}}).toTime();
}

QString GetBackupTaskDestFolder(int ID)
{
    return GetQueryValue("SELECT DEST_FOLDER FROM BACKUP_TASK WHERE ID = :ID", {{"ID", ID}}).toString();
}

void RecordBackupResult(int ID, const QString& FileName)
{
    try {
        TTransaction Own(DM->MainDatabase);
        Execute(Own,
                R"(
            UPDATE BACKUP_TASK
            SET LAST_BACKUP_TIMESTAMP = :NOTED, LAST_BACKUP_FILE_NAME = :FILE_NAME,
                LAST_BACKUP_INFO = :INFO
            WHERE ID = :ID)",
                {{"NOTED", N18Now()},
                 {"FILE_NAME", FileName},
                 {"INFO", QString::number(QFileInfo(FileName).size())},
                 {"ID", ID}});
        Own.Commit();
    } catch (const EDatabaseError&) { // the backup is there all the same
    }
}
