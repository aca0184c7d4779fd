#include "Platform/files/Files.h"
#include "Src/back-office/BackOffice.h"
#include "Src/back-office/backup/OldBackups.h"
#include "Src/core/database/DatabaseBackup.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/workstation/AppOptions.h"

#include <QDir>

void AutoBackupDatabase()
{
    const QDate Today = N18Date(), Last = AppOptions->LastAutoBackupDate();
    if (Last.isValid() && std::abs(Last.daysTo(Today)) < AppOptions->AutoBackupDayInterval())
        return;
    const QString Pattern = "'AutoBackup'dd.MM.yyyy";
    const QDir Folder(AppOptions->BackupFolder());
    const QString FileName = Folder.filePath(Today.toString(Pattern) + ".gbk");
    if (!Folder.mkpath("."))
        throw EError("Днес още няма архив на базата данни: папката за архиви липсва.\r\n" +
                     QDir::toNativeSeparators(Folder.path()) +
                     "\r\nВключете диска ѝ или изберете друга в локалните настройки.");
    RenewStatistics(DM->MainDatabase);
    WriteBackupWithProgress(FileName);
    AppOptions->SetLastAutoBackupDate(Today);
    DeleteOldBackups(FileName, Pattern);
}
