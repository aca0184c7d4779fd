#include "Src/maker/patches/AutoPatcher.h"

#include "Library/files/Folders.h"
#include "Platform/files/Files.h"
#include "Platform/forms/Guard.h"
#include "Platform/forms/HeldTimers.h"
#include "Src/back-office/BackOffice.h"
#include "Src/core/DailyLog.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseBackup.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/files/Archives.h"
#include "Src/core/files/Downloads.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/maker/Maker.h"
#include "Src/maker/patches/PatchConditions.h"
#include "Src/maker/patches/PatchList.h"
#include "Src/maker/patches/PatchXML.h"
#include "Src/maker/versions/Release.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/messages/VersionCheck.h"

#include <algorithm>

namespace {

const QString Started = "MARKED_STARTED";

// Everything that a sale locks, and the settings.
const std::vector<TLock> LocksOfPatch{lkSales, lkStock, lkArticles, lkSettings, lkMoves};

// Raised after the database had to go back to its backup, or should have gone.
class EReturned : public EError {
public:
    using EError::EError;
};

bool MayGoBack(const TXMLNode& Script)
{
    return ScriptTruth(AttributeOf(Script, "rollback-datamodule-on-fail").value_or("True"));
}

// Whether a patch runs other programs: until they end, no till can store anything.
bool RunsPrograms(const TXMLNode& Script)
{
    return std::ranges::any_of(ElementsOf(Script),
                               [](const TXMLNode* Command) { return Command->Name().toLower() == "exec"; });
}

void NotePatch(const QString& Name, bool IsApplied, const QString& Error)
{
    constexpr int Longest = 1000;
    ChangeDatabase({}, [&] {
        ExecSQL(R"(UPDATE OR INSERT INTO TVN_AUTO_PATCHER (PATCH_NAME, APPLIED, DATE_EXECUTED, ERROR)
                   VALUES (:NAME, :APPLIED, :MOMENT, :ERROR)
                   MATCHING (PATCH_NAME))",
                {{"NAME", Name},
                 {"APPLIED", IsApplied ? "T" : "F"},
                 {"MOMENT", N18Now()},
                 {"ERROR", Error.left(Longest)}});
    });
}

QString BackupBefore(const QString& Patch)
{
    return AppOptions->BackupFolder() + "/before " + Patch + ".gbk";
}

// A patch is noted as started behind its backup, so a database that has gone back knows nothing of that.
bool ReturnToBackupBefore(const QString& Patch)
{
    if (ReturnToBackup)
        ReturnToBackup(BackupBefore(Patch));
    return DM->MainDatabase.IsConnected() &&
           !QueryHasRows("SELECT 1 FROM TVN_AUTO_PATCHER WHERE PATCH_NAME = :NAME AND ERROR = :STARTED",
                         {{"NAME", Patch}, {"STARTED", Started}});
}

bool MayTakeBack(const QString& Patch)
{
    const QFileInfo Backup(BackupBefore(Patch));
    return Backup.exists() &&
           ConfirmWithCare(
               QString("Обновяването „%1“ е прекъснато, докато е променяло базата данни, и тя може да "
                       "не е цяла.\r\nЖелаете ли да бъде възстановена такава, каквато беше на %2? "
                       "Каквото е записано след това, ще липсва.")
                   .arg(Patch, Backup.lastModified().toString("dd.MM.yyyy HH:mm")));
}

const QString HalfMade =
    "Базата данни е обновена само наполовина. С нея не може да се работи, докато не бъде "
    "възстановена от архив: ";

QStringList BrokenPatches()
{
    return FillStringsFromQuery(
        "SELECT PATCH_NAME FROM TVN_AUTO_PATCHER WHERE APPLIED = 'F' AND ERROR = :STARTED", "PATCH_NAME",
        {{"STARTED", Started}});
}

// Has a broken patch left the database without the procedures of its version?
bool HalvesVersion(const QString& Patch)
{
    return BringsNewVersion(Patch, VersionOfDatabase(DM->MainTransaction));
}

// Closes all queries, since they hold the views and procedures that they were read from, and the search in a
// list has a connection of its own. Those that somebody looks at come back with the next connection.
void LetGoOfSchema()
{
    emit DM->MainDatabase.Disconnecting();
    DM->MainTransaction.Rollback();
}

// Makes sure that an old backup of that name never passes for the one of this attempt.
void RemoveBackupBefore(const QString& Patch)
{
    const QString Backup = BackupBefore(Patch);
    if (QFile::exists(Backup) && !QFile::remove(Backup))
        throw EError("Старият архив не може да бъде изтрит: " + QDir::toNativeSeparators(Backup));
}

} // namespace

TAutoPatcher::TAutoPatcher() : FWorkFolder(GetTempFolder() + "tvn2autopatcher-XXXXXX")
{
    FPatch.Variables.Set("BIN_PATH", TAppOptions::ProgramFolder() + '/');
    FPatch.Variables.Set("WINDOWS_TEMP_DIR", GetTempFolder());
    FPatch.Variables.Set("CURRENT_VERSION", VersionText(RunningVersion()));
}

void SettleBrokenPatches()
{
    for (const QString& Patch : BrokenPatches()) {
        const bool IsHalfMade = HalvesVersion(Patch);
        const QString Holder = LockHolder(lkPatches);
        if (!IsHalfMade && (!Holder.isEmpty() || !AppOptions->IsLocalDatabaseHost()))
            continue; // the computer with the database will settle it
        if (!Holder.isEmpty())
            throw EError("В момента базата данни се обновява (" + Holder +
                         "). Опитайте отново, когато свърши.");
        if (!AppOptions->IsLocalDatabaseHost())
            throw EError(
                "Обновяването на базата данни е прекъснато. Пуснете програмата на компютъра с базата "
                "данни и се съгласете тя да бъде възстановена.");
        const bool IsWhole = !IsHalfMade && BringsNewVersion(Patch); // only the note of its end is missing
        if (!IsWhole && MayTakeBack(Patch)) {
            // Somebody may miss what was sold since then.
            WriteBackupWithProgress(AppOptions->BackupFolder() + "/after " + Patch + ".gbk");
            DM->MainDatabase.Disconnect();
            return RestoreDatabase({BackupBefore(Patch)});
        }
        if (!IsHalfMade)
            NotePatch(Patch, true, Started);
        else if (QFile::exists(BackupBefore(Patch)))
            throw EError(HalfMade + "Изход > Смяна на потребителя.");
        else // who has the right to restore one has to log in for it
            ShowError(HalfMade +
                      "Настройки > Локални настройки.\r\n\r\nАрхивът отпреди обновяването липсва: " +
                      QDir::toNativeSeparators(BackupBefore(Patch)));
    }
}

QStringList TAutoPatcher::GetPendingUpdates(const QStringList& Published)
{
    if (std::ranges::any_of(BrokenPatches(), HalvesVersion)) // no new program may be installed over it
        throw EError(HalfMade + "Настройки > Локални настройки.");
    if (!LockHolder(lkPatches).isEmpty() ||      // somebody is just applying them
        IsOfAnotherVersion(DM->MainTransaction)) // they are for databases of this program's version
        return {};
    const QStringList Applied =
        FillStringsFromQuery("SELECT PATCH_NAME FROM TVN_AUTO_PATCHER WHERE APPLIED = 'T'", "PATCH_NAME");
    QStringList Pending = Published;
    Pending.removeIf([&](const QString& Patch) { return Applied.contains(Patch); });
    return Pending;
}

void TAutoPatcher::ApplyUpdates(const QStringList& Names)
{
    const TLastingLock Alone(lkPatches);
    bool HasChanged = false;
    const auto Tell = qScopeGuard([&] {
        FWait.reset();
        if (std::exchange(FHasClosedAll, false))
            Guarded([] { DM->Reconnect(); });
        if (HasChanged)
            Guarded([] { PostDatabaseEvent("TVN2_UPDATE"); });
    });
    FWait.emplace("Прилагане на допълнителни актуализации...");
    FWait->Show();
    for (const QString& Name : Names)
        if (!FWait->Cancelled()) // the user may stop while a patch is fetched; the next ones may build on it
            HasChanged |= ApplyUpdate(Name);
}

TXMLDocument TAutoPatcher::FetchPatch(const QString& Name)
{
    const QString Archive = FWorkFolder.filePath(Name + ".tmp"), Folder = FWorkFolder.filePath(Name);
    FPatch.Variables.Set("UPDATE_TEMP_DIR", Folder + '/');
    FPatch.Variables.Set("UPDATE_NAME", Name);
    FPatch.SavedFiles = FWorkFolder.filePath(Name + ".replaced");
    FPatch.Undos.clear();
    DownloadVouchedFile(EnsureTrailingSlash(GeneralOptions->cAutoPatcherUpdatesUrl()) + Name + NoCacheQuery(),
                        Archive);
    const QString Script = Folder + "/descriptor.xml";
    if (!ExtractArchive(Archive, Folder, GeneralOptions->cAutoPatcherUpdatesPass().Reveal()) ||
        !QFile::exists(Script))
        throw EError("descriptor file does not exists!");
    return TXMLDocument::FromBytes(ReadFile(Script));
}

bool TAutoPatcher::IsForThisProgram(const TXMLNode& Script)
{
    const auto Bound = [&](const char* Attribute, const char* Variable, const QString& Default) {
        FPatch.Variables.Set(Variable,
                             FPatch.Variables.Expand(AttributeOf(Script, Attribute).value_or(Default)));
        return FPatch.Variables.Get(Variable);
    };
    const QString Lowest = Bound("min_supported_version", "MIN_SUPPORTED_VERSION", "0.0.0.0");
    const QString Highest = Bound("max_supported_version", "MAX_SUPPORTED_VERSION", "999.999.999.999");
    const QString Own = FPatch.Variables.Get("CURRENT_VERSION");
    return CompareVersions(Own, Lowest) >= 0 && CompareVersions(Own, Highest) <= 0;
}

// Refuses what this program doesn't understand, before anything runs.
TAutoPatcher::TReach TAutoPatcher::Examine(const TXMLNode& Script)
{
    if (!IsForThisProgram(Script))
        return TReach::Nothing; // the script may hold commands that only other versions know
    const auto Commands = ElementsOf(Script);
    for (const TXMLNode* Command : Commands) {
        FindPatchCommand(*Command).Check(*Command);
        CheckConditions(*Command);
    }
    return std::ranges::any_of(
               Commands,
               [this](const TXMLNode* Command) { return ChangesSchema(*Command, FPatch.Variables); })
               ? TReach::Schema
               : TReach::Data;
}

bool TAutoPatcher::ApplyUpdate(const QString& Name)
{
    bool MustBeAlone = false, Stays = false;
    const auto CheckIsAlone = [&] {
        MustBeAlone = true;
        LetGoOfSchema();
        FHasClosedAll = true;
        CheckNobodyElseWorks(DM->MainDatabase);
        MustBeAlone = false;
    };
    try {
        const TXMLDocument Script = FetchPatch(Name);
        const TReach Reach = Examine(*Script.Root());
        if (Reach == TReach::Schema || (Reach == TReach::Data && RunsPrograms(*Script.Root())))
            CheckIsAlone();
        RemoveBackupBefore(Name);
        if (Reach == TReach::Schema) { // what breaks off until the note has changed nothing
            QDir().mkpath(AppOptions->BackupFolder());
            WriteBackupWithProgress(BackupBefore(Name));
            CheckIsAlone(); // a till that was switched on meanwhile sells behind the backup
        }
        NotePatch(Name, false, Started);
        Stays = Reach != TReach::Nothing && !MayGoBack(*Script.Root());
        if (Reach == TReach::Data)
            ChangeData(Name, *Script.Root());
        if (Reach == TReach::Schema)
            ChangeSchema(Name, *Script.Root());
        NotePatch(Name, true, {});
        return Reach != TReach::Nothing;
    } catch (const EReturned&) {
        throw;
    } catch (const EError& Error) {
        if (MustBeAlone) // the patch waits for a better moment
            throw;
        WriteDailyLog("Обновяване " + Name + ": " + Error.Message());
        FFailures += Name + ": " + Error.Message();
        NotePatch(Name, false, Error.Message());
        return Stays; // whether what ran before the failure stays
    }
}

void TAutoPatcher::RunCommands(const TXMLNode& Script)
{
    for (const TXMLNode* Command : ElementsOf(Script))
        if (Command->Name().toLower() == "vars" || CommandConditionsHold(*Command, FPatch.Variables))
            FindPatchCommand(*Command).Run(*Command, FPatch);
}

void TAutoPatcher::ChangeData(const QString& Name, const TXMLNode& Script)
{
    if (!MayGoBack(Script))
        return RunCommands(Script);
    try {
        ChangeDatabase(LocksOfPatch, [&] {
            RunCommands(Script);
            NotePatch(Name, true, {});
        });
    } catch (const EError&) {
        UndoFiles();
        throw;
    }
}

// Runs a patch that changes tables. These are committed at once, so only a backup leads back.
void TAutoPatcher::ChangeSchema(const QString& Name, const TXMLNode& Script)
{
    LetGoOfSchema();
    FHasClosedAll = true;
    try {
        const THeldTimers Timers; // what they ask the database would fail as long as it has no procedures
        RunCommands(Script);
    } catch (const EError& Error) {
        if (!MayGoBack(Script))
            throw;
        UndoFiles();
        FWait.reset();
        FHasClosedAll = false; // returning to the backup connects anew
        const QString Reason = Error.Message();
        if (!ReturnToBackupBefore(Name))
            throw EReturned(
                "Обновяването „" + Name +
                "“ не успя, а базата данни не е върната в предишното си състояние. То е във файла " +
                QDir::toNativeSeparators(BackupBefore(Name)) + "; възстановете го, преди да работите.\r\n" +
                Reason);
        NotePatch(Name, false, Reason);
        throw EReturned("Обновяването „" + Name +
                        "“ не успя. Базата данни е такава, каквато беше преди него.\r\n" + Reason);
    }
}

void TAutoPatcher::UndoFiles()
{
    for (; !FPatch.Undos.empty(); FPatch.Undos.pop_back())
        try {
            FPatch.Undos.back()();
        } catch (const EError& Error) { // the other files still go back
            WriteDailyLog(Error.Message());
        }
}
