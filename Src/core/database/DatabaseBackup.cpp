#include "Src/core/database/DatabaseBackup.h"

#include "Platform/db/DatabaseError.h"
#include "Platform/db/Routines.h"
#include "Platform/db/Statement.h"
#include "Platform/files/Files.h"
#include "Platform/forms/FileDialogs.h"
#include "Src/core/DailyLog.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/Messages.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/windows/MainWindow.h"
#include "Src/core/workstation/AppOptions.h"

#include <QDir>
#include <QGuiApplication>
#include <QLocale>
#include <QStorageInfo>

namespace {

QString SelectBackupFile(const QString& ProposedName)
{
    QDir().mkpath(AppOptions->BackupFolder());
    return AskSaveFile("Изберете име за архивен файл...",
                       QDir(AppOptions->BackupFolder()).filePath(ProposedName), BackupFileFilters);
}

void Backup(const QString& FileName)
{
    WriteBackupWithProgress(FileName);
    if (DM->MainDatabase.IsConnected())
        LastDatabaseArchiveDate.Write(N18Now());
}

// Without its indexes and empty room, a database comes to about half of its file.
qint64 ExpectedBackupSize()
{
    if (!DM->MainDatabase.IsConnected())
        return 0;
    return GetQueryValue("SELECT MON$PAGES * MON$PAGE_SIZE / 2 FROM MON$DATABASE").toLongLong();
}

} // namespace

TBackupProgress::TBackupProgress(const QString& Text, qint64 ExpectedBytes) : FExpected(ExpectedBytes)
{
    FShown.start();
    if (MainWindow)
        MainWindow->BeginProgress(Text);
}

TBackupProgress::~TBackupProgress()
{
    if (MainWindow)
        MainWindow->EndProgress();
}

void TBackupProgress::operator()(qint64 Bytes)
{
    if (!MainWindow || !FShown.hasExpired(100))
        return;
    FShown.start();
    MainWindow->SetProgress(FExpected > 0 ? static_cast<int>(std::min<qint64>(Bytes * 100 / FExpected, 95))
                                          : 50);
}

void WriteBackupWithProgress(const QString& FileName)
{
    TBackupProgress Progress("Архивиране на базата данни ...", ExpectedBackupSize());
    WriteFile(
        FileName,
        [&](QIODevice& File) { DatabaseServices().Backup(DatabaseFile(), File, std::ref(Progress)); },
        AccessOfBackup(FileName));
}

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

void CheckNobodyElseWorks(TDatabase& Connection)
{
    TTransaction Reading(Connection, TTransaction::EWait::ReadOnly); // an older one sees older connections
    QStringList Others;
    ForEachRow(Reading,
               R"(SELECT DISTINCT COALESCE(MON$REMOTE_HOST, MON$REMOTE_ADDRESS, 'този компютър')
                  FROM MON$ATTACHMENTS
                  WHERE MON$SYSTEM_FLAG = 0 AND MON$ATTACHMENT_ID <> CURRENT_CONNECTION)",
               {}, [&](const TStatement& Row) { Others += Row.Value(0).toString(); });
    if (!Others.isEmpty())
        throw EError(QString("С базата данни работят и други програми (%1). Затворете ги и опитайте отново.")
                         .arg(Others.join(", ")));
}

void WarnOfFullDisk()
{
    constexpr qint64 Enough = 500 << 20;
    if (!AppOptions->IsLocalDatabaseHost())
        return;
    const QFileInfo File(DatabaseFile());
    const qint64 Free = QStorageInfo(File.path()).bytesAvailable();
    if (Free >= 0 && Free < std::max(Enough, File.size() / 5))
        ShowWarning(
            QString("На диска с базата данни (%1) остават само %2 МБ. Освободете място: когато свърши, "
                    "програмата не може да записва продажби.")
                .arg(File.path(), QLocale().toString(Free >> 20)));
}

bool IsExpertHoldingKeys()
{
    return QGuiApplication::queryKeyboardModifiers().testFlags(Qt::ShiftModifier | Qt::ControlModifier |
                                                               Qt::AltModifier);
}

bool BackupOrConsent(const QString& Occasion, const QString& LossWarning, const QString& RefusalMessage)
{
    if (!Confirm("Трябва да архивирате базата данни преди това! Сигурни ли сте, че желаете да продължите?"))
        return false;
    const QString Chosen =
        SelectBackupFile(N18Now().toString("'Tavorin('yyyy-MM-dd_HH-mm-ss')_Before_'") + Occasion + ".gbk");
    if (Chosen.isEmpty()) {
        ShowError(RefusalMessage);
        return false;
    }
    try {
        Backup(Chosen);
        return true;
    } catch (const EError& Error) { // Esc, too, gives up the operation
        return AppMessageDlg("Възникна грешка по време на архивиране на данните!\r\n\r\n" + Error.Message() +
                                 "\r\n\r\n" + LossWarning + "\r\n\r\nЖелаете ли да откажете процеса?",
                             mtConfirmation, mbYes | mbNo) == mrNo;
    }
}

void RenewStatistics(const TDatabase& Database)
try {
    TDatabase Own;
    Own.ConnectLike(Database);
    TTransaction Renewing(Own);
    CallProcedure(Renewing, "SP_RENEW_STATISTICS");
    Renewing.Commit();
} catch (const EDatabaseError& Error) {
    if (!Error.IsConflict()) // another workstation is renewing them now
        WriteDailyLog("Статистиката на базата данни не е обновена: " + Error.Message());
}
