#pragma once

#include <QDateTime>
#include <QElapsedTimer>

class TDatabase;

// Saves the whole database while everybody goes on working. The file is written on this computer, and takes
// the place of an older one of its name only when it is whole.

// Shows in the main window's status bar how far a backup or a restore is, for as long as it lives.
class TBackupProgress {
public:
    TBackupProgress(const QString& Text, qint64 ExpectedBytes);
    ~TBackupProgress();
    Q_DISABLE_COPY_MOVE(TBackupProgress)

    void operator()(qint64 Bytes);

private:
    const qint64 FExpected;
    QElapsedTimer FShown;
};

void WriteBackupWithProgress(const QString& FileName);

// Renews the figures by which the database decides how to search. Only new connections plan by them, so this
// belongs before each daily backup. It takes about a second, in any thread, and disturbs nobody.
void RenewStatistics(const TDatabase& Database);

inline const QStringList BackupFileFilters{"Архивни файлове(*.gbk)", "Всички файлове(*.*)"};

// Without a name the user chooses one. False when he gives up.
bool BackupDatabase(const QString& FileName = {});

// The user chooses the name, and is told when it is done.
void BackupDatabaseByHand();

// The newest backup of the pharmacy, the daily ones of the workstations included; null when there is none.
QDateTime GetLastBackupTime();

// Before something that can't be undone: true when the user has made a backup, named after the occasion, or
// when that failed and he, who was told why, goes on without one.
bool BackupOrConsent(const QString& Occasion, const QString& LossWarning, const QString& RefusalMessage);

// Before something that nobody may work beside: raises while there are other connections than this one, and
// names their computers.
void CheckNobodyElseWorks(TDatabase& Connection);

// Tells the user while there is still some room, where the database is on this computer.
void WarnOfFullDisk();

// Ctrl, Alt and Shift together, by which an expert does without that backup.
bool IsExpertHoldingKeys();
