#include "Src/core/database/DatabaseBackup.h"

#include "Platform/forms/FileDialogs.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/Messages.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/windows/MainWindow.h"
#include "Src/settings/AppOptions.h"

#include <QDir>

namespace {

QString SelectBackupFile(const QString& ProposedName)
{
    return AskSaveFile("Изберете име за архивен файл...",
                       QDir(AppOptions->BackupFolder()).filePath(ProposedName),
                       {"Архивни файлове(*.gbk)", "Всички файлове(*.*)"});
}

// The status bar repeats what the server says.
struct TProgress {
    TProgress()
    {
        if (MainWindow)
            MainWindow->BeginProgress("Архивиране на базата данни ...");
    }
    ~TProgress()
    {
        if (MainWindow)
            MainWindow->EndProgress();
    }
    void operator()(const QString& Line) const
    {
        if (MainWindow)
            MainWindow->SetStatusText(Line);
    }
};

void Backup(const QString& FileName)
{
    const TProgress Progress;
    DatabaseServices().Backup(DatabaseFile(), FileName, std::cref(Progress));
    LastDatabaseArchiveDate.Write(N18Now());
}

} // namespace

bool BackupDatabase(const QString& FileName)
{
    const QString Chosen =
        FileName.isEmpty() ? SelectBackupFile(N18Date().toString("'Tavorin('yyyy-MM-dd').gbk'")) : FileName;
    if (Chosen.isEmpty())
        return false;
    Backup(Chosen);
    return true;
}

void BackupDatabaseByHand()
{
    if (BackupDatabase())
        ShowInfo("Архивирането на базата данни завърши успешно.");
}

QDateTime GetLastBackupTime()
{
    const QDateTime ByHand = LastDatabaseArchiveDate();
    const QDateTime Daily = GetQueryValue("SELECT MAX(LAST_BACKUP_TIMESTAMP) FROM BACKUP_TASK").toDateTime();
    return !Daily.isValid() || ByHand > Daily ? ByHand : Daily;
}

bool BackupOrConsent(const QString& ProposedName, const QString& LossWarning, const QString& RefusalMessage)
{
    const QString Chosen = SelectBackupFile(ProposedName);
    if (Chosen.isEmpty()) {
        ShowError(RefusalMessage);
        return false;
    }
    try {
        Backup(Chosen);
        return true;
    } catch (const EError& Error) { // Esc, too, means that nothing shall be lost
        return AppMessageDlg("Възникна грешка по време на архивиране на данните!\r\n\r\n" + Error.Message() +
                                 "\r\n\r\n" + LossWarning + "\r\n\r\nЖелаете ли да откажете процеса?",
                             mtConfirmation, mbYes | mbNo) == mrNo;
    }
}
