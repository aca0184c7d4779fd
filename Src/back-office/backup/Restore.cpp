// A backup is first restored into a new file beside the database. Only when that is whole, and has been
// brought to this version, does it take the old one's place.

#include "Platform/db/DatabaseError.h"
#include "Platform/db/Routines.h"
#include "Platform/db/SqlText.h"
#include "Platform/files/Files.h"
#include "Platform/forms/FileDialogs.h"
#include "Src/back-office/BackOffice.h"
#include "Src/back-office/backup/GivenNumbers.h"
#include "Src/core/database/DatabaseBackup.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/database/ScriptCheck.h"
#include "Src/core/files/Archives.h"
#include "Src/core/Messages.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/shared-ui/messages/VersionCheck.h"

#include <QFileInfo>
#include <QLocale>
#include <QScopeGuard>
#include <QStorageInfo>
#include <QTemporaryDir>

namespace {

const QString NewEnding = ".new";

// Connects to the pharmacy's database, or to the new one beside it.
void ConnectTo(TDatabase& Database, const QString& Ending = {})
{
    Database.Connect(AppOptions->GetDatabasePath() + Ending, AppOptions->DatabaseUser(),
                     AppOptions->DatabasePassword().Reveal());
}

enum class EOld { Missing, Damaged, Whole };

// Raises when the database can't be reached, or lets nobody in: that tells nothing of its state.
EOld StateOfOld()
{
    try {
        TDatabase Old;
        ConnectTo(Old);
        TTransaction Reading(Old, TTransaction::EWait::ReadOnly);
        FirstValue(Reading, "SELECT COUNT(*) FROM APP_USER");
        return EOld::Whole;
    } catch (const EDatabaseError& Error) {
        if (!Error.IsDamage())
            throw;
        return Error.IsFileMissing() ? EOld::Missing : EOld::Damaged;
    }
}

// Refuses to replace a sound database without the right to do so. A damaged one can't tell who has that
// right. For a sound one somebody has to have logged in, even if the program was not connected to it when the
// local settings were opened.
void RefuseWhole(EOld State)
{
    if (State == EOld::Whole)
        throw EError("Базата данни е в ред. Може да я замени с архив само потребител, който е влязъл в "
                     "програмата и има това право.");
}

bool HasUserWithRight()
{
    const bool IsSame =
        DM->MainDatabase.Path() == AppOptions->GetDatabasePath(); // the settings may have changed
    return DM->MainDatabase.IsConnected() && IsSame && GetCurrentUserID() > 0 &&
           UserHasRight(GetCurrentUserID(), raRestore);
}

QString InMegabytes(qint64 Bytes)
{
    return QLocale().toString(Bytes >> 20) + " МБ";
}

qint64 RoomFor(const QString& BackupFile)
{
    constexpr qint64 Reserve = 50 << 20;
    return 2 * QFileInfo(BackupFile).size() + Reserve; // a backup has neither indexes nor empty pages
}

// Raises when the disk has too little room: a restore that
// fills it would stop everybody who works on that disk.
void CheckRoomFor(const QString& BackupFile)
{
    if (!AppOptions->IsLocalDatabaseHost())
        return;
    const QString Folder = QFileInfo(DatabaseFile()).path();
    const qint64 Needed = RoomFor(BackupFile);
    if (const qint64 Free = QStorageInfo(Folder).bytesAvailable(); Free >= 0 && Free < Needed)
        throw EError(
            QString(
                "За възстановяването трябват около %1 свободно място в %2, а там са %3. Освободете място и "
                "опитайте отново.")
                .arg(InMegabytes(Needed), Folder, InMegabytes(Free)));
}

// Asks the user about another computer's disk: nobody sees from here how much room it has.
bool ServerHasRoomFor(const QString& BackupFile)
{
    return AppOptions->IsLocalDatabaseHost() ||
           ConfirmWithCare(
               QString("Базата данни е на компютъра „%1“, а свободното място на неговия диск не се вижда "
                       "оттук. За възстановяването там трябват около %2. Ако не достигнат, сървърът може да "
                       "спре и да прекъсне работата на всички.\r\n\r\nПроверихте ли на него, че ги има?")
                   .arg(AppOptions->DatabaseHostName(), InMegabytes(RoomFor(BackupFile))));
}

void CheckDatabaseIsFree()
try {
    TDatabase Old;
    ConnectTo(Old);
    CheckNobodyElseWorks(Old);
} catch (const EDatabaseError& Error) {
    if (!Error.IsDamage()) // else the database is damaged, and nobody can work on it
        throw;
}

std::optional<TGivenNumbers> NumbersOfOld()
try {
    TDatabase Old;
    ConnectTo(Old);
    TTransaction Reading(Old, TTransaction::EWait::ReadOnly);
    return ReadGivenNumbers(Reading);
} catch (const EDatabaseError& Error) {
    if (Error.IsConnectionLost())
        throw;
    return std::nullopt; // the database is damaged, or somebody else's
}

// Each unit of work leaves its number (ChangeDatabase), so this tells whether anything was stored meanwhile.
QVariantList UnitsOfWork(const QString& Ending = {})
{
    TDatabase Database;
    ConnectTo(Database, Ending);
    TTransaction Reading(Database, TTransaction::EWait::ReadOnly);
    return FirstRow(Reading, "SELECT COUNT(*), SUM(UNIT) FROM LAST_UNIT");
}

void RestoreInto(const QString& File, const QString& BackupFile)
{
    QFile Source(BackupFile);
    OpenForReading(Source);
    TBackupProgress Progress("Възстановяване на базата данни ...", Source.size());
    DatabaseServices().Restore(Source, File, TDatabaseService::EOldFile::Replace, std::ref(Progress));
}

QString VersionToLeave(TDatabase& Restored)
{
    TTransaction Reading(Restored, TTransaction::EWait::ReadOnly);
    return IsOfAnotherVersion(Reading) ? VersionOfDatabase(Reading) : QString();
}

// The installer brings a script that leads there from each earlier release.
QString UpgradeFrom(const QString& Version)
{
    return TAppOptions::ProgramFolder() + "/upgrades/" + Version + ".sql";
}

void BringToThisVersion(const QString& Ending = {})
{
    TDatabase Restored;
    ConnectTo(Restored, Ending);
    const QString Version = VersionToLeave(Restored);
    if (Version.isEmpty())
        return;
    const QString FileName = UpgradeFrom(Version);
    if (!QFile::exists(FileName))
        throw EError(
            QString("Архивът е направен с версия %1 на програмата. Инсталирайте нея и го възстановете с нея.")
                .arg(Version));
    const QString Script = QString::fromUtf8(ReadFile(FileName));
    TBackupProgress Progress("Обновяване на възстановената база данни ...", Script.size());
    qint64 Done = 0;
    for (const QStringList& Unit : CommittedAtOnce(SplitScript(Script))) {
        TTransaction Changing(Restored);
        for (const QString& Statement : Unit) {
            Execute(Changing, Statement);
            Progress(Done += Statement.size());
        }
        Changing.Commit();
    }
}

void CarryOver(const std::optional<TGivenNumbers>& Given, const QString& Ending = {})
{
    TDatabase Restored;
    ConnectTo(Restored, Ending);
    TTransaction Writing(Restored);
    GoOnBehind(Given, Writing);
    Writing.Commit();
}

// Removes the new file. One that can't be removed is replaced by the next restore. False when a part of it
// may be left on the server.
bool RemoveNew()
{
    const QString File = DatabaseFile() + NewEnding;
    if (AppOptions->IsLocalDatabaseHost() && (QFile::remove(File) || !QFile::exists(File)))
        return true;
    try {
        TDatabase New;
        ConnectTo(New, NewEnding);
        New.Drop();
        return true;
    } catch (const EDatabaseError& Error) {
        return Error.IsFileMissing();
    }
}

bool RenameNew()
{
    return AppOptions->IsLocalDatabaseHost() &&
           PutInPlaceOf(DatabaseFile(), DatabaseFile() + NewEnding).isEmpty();
}

// A server renames no files. It restores the proven backup
// once more, and the new file stays until that is done.
void ReplaceOnServer(const QString& BackupFile, const std::optional<TGivenNumbers>& Given)
{
    try {
        RestoreInto(DatabaseFile(), BackupFile);
        BringToThisVersion();
        CarryOver(Given);
    } catch (const EError& Error) {
        throw EError(
            QString(
                "%1\r\n\r\nВъзстановената база данни е цяла във файла %2%3. Преименувайте го на сървъра на %2.")
                .arg(Error.Message(), DatabaseFile(), NewEnding));
    }
    RemoveNew();
}

// Lets the user choose a backup, and unpacks it if need be: the daily ones are packed.
void ChooseBackup(TRestore& Restore)
{
    const QString Chosen = AskOpenFile("Изберете архивен файл...", AppOptions->BackupFolder(),
                                       {"Архивни файлове(*.gbk *.zip)", "Всички файлове(*.*)"});
    Restore.BackupFile = Chosen;
    if (!Chosen.endsWith(".zip", Qt::CaseInsensitive))
        return;
    Restore.Unpacked = std::make_shared<QTemporaryDir>();
    const QDir Folder(Restore.Unpacked->path());
    const bool IsWhole = ExtractArchive(Chosen, Folder.path());
    const QStringList Backups = Folder.entryList({"*.gbk"}, QDir::Files);
    if (!IsWhole || Backups.size() != 1)
        throw EError("Архивът е повреден или не съдържа база данни: " + QDir::toNativeSeparators(Chosen));
    Restore.BackupFile = Folder.filePath(Backups.first());
}

} // namespace

TRestore PrepareRestore()
{
    TRestore Restore{.MayReplaceWhole = HasUserWithRight()};
    const EOld State = StateOfOld();
    if (!Restore.MayReplaceWhole)
        RefuseWhole(State);
    const bool SkipBackup = IsExpertHoldingKeys() || State == EOld::Missing; // there is nothing to lose
    ChooseBackup(Restore);
    const bool MayGoOn =
        !Restore.BackupFile.isEmpty() && ServerHasRoomFor(Restore.BackupFile) &&
        (SkipBackup ||
         BackupOrConsent(
             "RestoreDB",
             "Ако продължите с възстановяването на БД ще загубите наличните данни в текущата база!",
             "Възстановяването на базата данни не може да бъде извършено поради отказано архивиране на данните!"));
    return MayGoOn ? Restore : TRestore();
}

void RestoreDatabase(const TRestore& Restore)
{
    std::optional<TGivenNumbers> Given;
    try {
        CheckDatabaseIsFree();
        RemoveNew();
        CheckRoomFor(Restore.BackupFile);
        RestoreInto(DatabaseFile() + NewEnding, Restore.BackupFile);
        BringToThisVersion(NewEnding);
        if (!Restore.MayReplaceWhole) // it may only have been away for a moment
            RefuseWhole(StateOfOld());
        CheckDatabaseIsFree();
        if (Restore.IsUpgrade && UnitsOfWork() != UnitsOfWork(NewEnding))
            throw EError(
                "Докато се обновяваше, някой е работил с нея. Опитайте отново, когато никой не работи.");
        Given = NumbersOfOld();
        CarryOver(Given, NewEnding);
    } catch (const EError& Error) {
        const QString Left = RemoveNew()
                                 ? QString()
                                 : QString("\r\n\r\nАко на сървъра е останал файлът %1%2, изтрийте го, "
                                           "преди да продължите работа: той заема място на базата данни.")
                                       .arg(DatabaseFile(), NewEnding);
        throw EError("Базата данни не е възстановена и остава каквато беше.\r\n\r\n" + Error.Message() +
                     Left);
    }
    if (!RenameNew())
        ReplaceOnServer(Restore.BackupFile, Given);
}

// A restored backup is brought to this version before it takes the database's place.
void OfferUpgrade()
{
    if (!IsOfAnotherVersion(DM->MainTransaction) || !AppOptions->IsLocalDatabaseHost())
        return;
    const QString Version = VersionOfDatabase(DM->MainTransaction);
    if (!QFile::exists(UpgradeFrom(Version)) ||
        !Confirm("Базата данни е от по-стара версия на програмата (" + Version +
                 ") и трябва да бъде обновена, преди да работите с нея. Първо се прави архив.\r\nЖелаете ли "
                 "обновяването да започне сега?"))
        return;
    const auto AskAgain = qScopeGuard([] { DM->MainDatabase.Disconnect(); }); // the start then begins anew
    CheckNobodyElseWorks(DM->MainDatabase);
    const QString Backup = AppOptions->BackupFolder() + "/before upgrade from " + Version + ".gbk";
    QDir().mkpath(AppOptions->BackupFolder());
    WriteBackupWithProgress(Backup);
    DM->MainDatabase.Disconnect();
    RestoreDatabase({.BackupFile = Backup, .IsUpgrade = true});
}
