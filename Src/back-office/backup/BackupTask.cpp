#include "Src/back-office/backup/BackupTask.h"

#include "Library/files/Deleting.h"
#include "Platform/files/Files.h"
#include "Src/back-office/backup/OldBackups.h"
#include "Src/core/DailyLog.h"
#include "Src/core/database/BackupTasks.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseBackup.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/files/Archives.h"
#include "Src/core/workstation/AppOptions.h"

#include <QDir>
#include <QGuiApplication>
#include <QScopeGuard>
#include <QScreen>

TBackupTask::TBackupTask(int TaskID)
    : FTaskID(TaskID),
      FTime(GetBackupTaskTime(TaskID)),
      FFolder(GetBackupTaskDestFolder(TaskID)),
      FDatabaseFile(DatabaseFile()),
      FService(DatabaseServices())
{
    FClock.callOnTimeout([this] { RunIfDue(QDateTime::currentDateTime()); });
    FClock.start(std::chrono::seconds(5));
}

TBackupTask::~TBackupTask()
{
    delete FNote;
    if (!FWorker)
        return;
    FWorker->requestInterruption();
    FWorker->wait();
}

void TBackupTask::RunIfDue(const QDateTime& Now)
{
    constexpr int PauseAfterFailure = 600; // seconds
    const bool IsItsMinute = Now.time().hour() == FTime.hour() && Now.time().minute() == FTime.minute();
    const bool IsFirst = IsItsMinute && FLastRun != Now.date(),
               IsAgain = FRetryAt.isValid() && FRetryAt <= Now;
    if (IsRunning() || !(IsFirst || IsAgain))
        return;
    FLastRun = Now.date();
    FRetryAt = {};
    const auto Made = std::make_shared<QString>(), Failure = std::make_shared<QString>();
    FWorker.reset(QThread::create([=, this] {
        try {
            *Made = Backup(Now);
        } catch (const EError& Error) {
            *Failure = Error.Message();
        }
    }));
    connect(FWorker.get(), &QThread::finished, this, [=, this] {
        FWorker->wait();
        FWorker.reset();
        if (!Made->isEmpty())
            return RecordBackupResult(FTaskID, *Made);
        FRetryAt = Now.addSecs(PauseAfterFailure);
        WriteDailyLog("Архивирането по график е неуспешно: " + *Failure);
        if (!IsFirst && FToldOn != Now.date()) {
            FToldOn = Now.date();
            Tell(*Failure);
        }
    });
    FWorker->start(QThread::LowestPriority);
}

void TBackupTask::Tell(const QString& Failure)
{
    const QRect Screen = QGuiApplication::primaryScreen()->availableGeometry();
    delete FNote;
    FNote = ShowPopupMessage("Днешният архив по график не се получава:\r" + Failure, mtWarning,
                             {Screen.left(), Screen.bottom() - 200, 400, 0}); // a sale has its sum on the right
}

QString TBackupTask::Backup(const QDateTime& Now) const
{
    const QString Pattern = "'TVN2_Autobackup_'ddMMyyyyHHmmss";
    const QString Name = QDir(FFolder).filePath(Now.toString(Pattern)), Plain = Name + ".gbk",
                  Packed = Name + ".zip";
    QDir().mkpath(FFolder);
    RenewStatistics(DM->MainDatabase);
    WriteFile(
        Plain,
        [this](QIODevice& File) {
            FService.Backup(FDatabaseFile, File, [](qint64) {
                if (QThread::currentThread()->isInterruptionRequested())
                    throw EAbort();
            });
        },
        FAccess);
    const bool IsPacked = Pack(Plain, Packed);
    if (IsPacked)
        RemoveFile(Plain);
    const QString& Made = IsPacked ? Packed : Plain;
    DeleteOldBackups(Made, Pattern);
    return Made;
}

// The archiver lets everybody read what it makes, so that lies in a folder which others can't open.
bool TBackupTask::Pack(const QString& Plain, const QString& Packed) const
try {
    const QString Folder = QDir(FFolder).filePath("packing" + QString::number(FTaskID)),
                  Made = Folder + "/backup.zip";
    const auto Clear = [&] {
        RemoveFile(Made);
        DeleteDirectoryTree(Folder);
    };
    Clear(); // the program may have been ended here
    const auto Clearing = qScopeGuard(Clear);
    if (!QDir().mkdir(Folder, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner) ||
        !PackArchive(Plain, Made))
        return false;
    QFile Archive(Made);
    OpenForReading(Archive);
    WriteFile(
        Packed,
        [&](QIODevice& File) {
            while (!Archive.atEnd())
                WriteAll(File, Archive.read(1 << 20));
        },
        FAccess);
    return true;
} catch (const EError&) { // the disk may be full; the plain backup is good, too
    return false;
}

std::unique_ptr<TBackupTask> StartBackupTask()
{
    const QString Station = GetStationID();
    int Task = GetBackupTaskID(Station);
    if (Task < 0) {
        const QString Folder = QDir::toNativeSeparators(TAppOptions::ProgramFolder() + "/AutoBackup/");
        ChangeDatabase({}, [&] { Task = InsertBackupTask(Station, Folder, GetNextDefaultBackupTime()); });
    }
    return std::make_unique<TBackupTask>(Task);
}
