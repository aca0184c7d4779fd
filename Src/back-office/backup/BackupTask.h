#pragma once

#include "Src/core/database/DataModule.h"
#include "Src/shared-ui/messages/PopupMessage.h"

#include <QDateTime>
#include <QThread>
#include <QTimer>

// The daily backup of a workstation. It begins once within its minute and runs beside the user's work,
// without a word to him: a good one is noted in its row of BACKUP_TASK, a failure in the daily log. He is
// told only, once a day, when the next try fails, too.
class TBackupTask : public QObject {
public:
    explicit TBackupTask(int TaskID);
    ~TBackupTask() override; // gives up a backup that is under way

    void RunIfDue(const QDateTime& Now); // called every few seconds
    bool IsRunning() const { return FWorker != nullptr; }

private:
    QString Backup(const QDateTime& Now) const; // the file that it has made
    bool Pack(const QString& Plain, const QString& Packed) const;
    void Tell(const QString& Failure);

    const int FTaskID;
    const QTime FTime;
    const QString FFolder, FDatabaseFile;
    const TDatabaseService FService;
    const std::optional<TFileAccess> FAccess = AccessOfBackup(FFolder);
    QDate FLastRun;
    QDateTime FRetryAt; // a failed one isn't the day's
    QDate FToldOn;
    QPointer<TPopupFrm> FNote;
    QTimer FClock;
    std::unique_ptr<QThread> FWorker;
};

// The task of this workstation, which gets its time and folder when it is seen for the first time.
std::unique_ptr<TBackupTask> StartBackupTask();
