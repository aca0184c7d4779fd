// A backup is first restored into a new file beside the database. Only when that is whole, and of this
// version, does it take the old one's place.

#include "Platform/db/DatabaseError.h"
#include "Platform/files/Files.h"
#include "Platform/forms/FileDialogs.h"
#include "Src/back-office/BackOffice.h"
#include "Src/core/database/DatabaseBackup.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/database/VersionCheck.h"
#include "Src/settings/AppOptions.h"

#include <QFileInfo>

#include <filesystem>

namespace {

const QString NewEnding = ".new";

// The pharmacy's database, or the new one beside it.
void ConnectTo(TDatabase& Database, const QString& Ending = {})
{
    Database.Connect(AppOptions->GetDatabasePath() + Ending, AppOptions->DatabaseUser(),
                     AppOptions->DatabasePassword().Reveal());
}

void CheckDatabaseIsFree()
{
    TDatabase Old;
    try {
        ConnectTo(Old);
    } catch (const EDatabaseError& Error) {
        if (Error.IsKeptByAnother())
            throw;
        return; // nobody works on what can't be opened
    }
    CheckNobodyElseWorks(Old);
}

void RestoreInto(const QString& File, const QString& BackupFile)
{
    QFile Source(BackupFile);
    OpenForReading(Source);
    TBackupProgress Progress("Възстановяване на базата данни ...", Source.size());
    DatabaseServices().Restore(Source, File, TDatabaseService::EOldFile::Replace, std::ref(Progress));
}

void CheckNewVersion()
{
    TDatabase New;
    ConnectTo(New, NewEnding);
    TTransaction Reading(New, TTransaction::EWait::ReadOnly);
    if (IsOfAnotherVersion(Reading))
        throw EError("Архивът е направен с друга версия на програмата.");
}

// What can't be removed is replaced by the next restore.
void RemoveNew()
{
    if (AppOptions->IsLocalDatabaseHost() && QFile::remove(DatabaseFile() + NewEnding))
        return;
    try {
        TDatabase New;
        ConnectTo(New, NewEnding);
        New.Drop();
    } catch (const EDatabaseError&) {
    }
}

bool RenameNew()
{
    if (!AppOptions->IsLocalDatabaseHost())
        return false;
    std::error_code Refusal;
    std::filesystem::rename(QFileInfo(DatabaseFile() + NewEnding).filesystemFilePath(),
                            QFileInfo(DatabaseFile()).filesystemFilePath(), Refusal);
    return !Refusal;
}

// A server renames no files. It restores the proven backup once more, and the new file stays until that is
// done.
void ReplaceOnServer(const QString& BackupFile)
{
    try {
        RestoreInto(DatabaseFile(), BackupFile);
    } catch (const EError& Error) {
        throw EError(
            QString(
                "%1\r\n\r\nВъзстановената база данни е цяла във файла %2%3. Преименувайте го на сървъра на %2.")
                .arg(Error.Message(), DatabaseFile(), NewEnding));
    }
    RemoveNew();
}

} // namespace

QString PrepareRestore()
{
    const bool SkipBackup = IsExpertHoldingKeys();
    const QString Chosen =
        AskOpenFile("Изберете архивен файл...", AppOptions->BackupFolder(), BackupFileFilters);
    const bool MayGoOn =
        !Chosen.isEmpty() &&
        (SkipBackup ||
         BackupOrConsent(
             "RestoreDB",
             "Ако продължите с възстановяването на БД ще загубите наличните данни в текущата база!",
             "Възстановяването на базата данни не може да бъде извършено поради отказано архивиране на данните!"));
    return MayGoOn ? Chosen : QString();
}

void RestoreDatabase(const QString& BackupFile)
{
    try {
        CheckDatabaseIsFree();
        RemoveNew();
        RestoreInto(DatabaseFile() + NewEnding, BackupFile);
        CheckNewVersion();
        CheckDatabaseIsFree();
    } catch (const EError& Error) {
        RemoveNew();
        throw EError("Базата данни не е възстановена и остава каквато беше.\r\n\r\n" + Error.Message());
    }
    if (!RenameNew())
        ReplaceOnServer(BackupFile);
}
