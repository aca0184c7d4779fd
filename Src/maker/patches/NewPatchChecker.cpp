#include "Platform/db/DatabaseError.h"
#include "Platform/forms/Background.h"
#include "Platform/http/HttpClient.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/Messages.h"
#include "Src/core/windows/IdleQuestions.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/maker/Maker.h"
#include "Src/maker/patches/AutoPatcher.h"
#include "Src/maker/patches/PatchList.h"
#include "Src/maker/versions/Release.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/messages/VersionCheck.h"

namespace {

void OfferPatches(const QStringList& Published)
{
    if (!DM->MainDatabase.IsConnected())
        return;
    TAutoPatcher Patcher;
    QStringList Pending = Patcher.GetPendingUpdates(Published);
    // Those come only together with their program.
    Pending.removeIf([](const QString& Patch) { return BringsNewVersion(Patch); });
    if (Pending.isEmpty() ||
        !ConfirmWithCare("Налични са допълнителни актуализации! Желаете ли да ги приложите?"))
        return;
    try {
        Patcher.ApplyUpdates(Pending);
        if (!Patcher.Failures().isEmpty())
            throw EError(Patcher.Failures().join("\r\n"));
    } catch (const EError& Error) {
        ShowError("Грешка при обновяване: " + Error.Message());
    }
}

// Whether the program has nothing to bring the database: that is of another version, or not there yet.
bool IsDatabaseSettled()
try {
    TDatabase Database;
    Database.Connect(AppOptions->GetDatabasePath(), AppOptions->DatabaseUser(),
                     AppOptions->DatabasePassword().Reveal());
    TTransaction Reading(Database, TTransaction::EWait::ReadOnly);
    return IsOfAnotherVersion(Reading);
} catch (const EDatabaseError& Error) {
    if (Error.IsFileMissing())
        return true;
    throw;
}

} // namespace

void ApplyAllPatches()
{
    if (!GeneralOptions || !DM->MainDatabase.IsConnected()) {
        if (IsDatabaseSettled())
            return;
        throw EError(
            "Програмата не работи с базата данни, а само тя може да я обнови за новата версия. Влезте в нея и "
            "опитайте отново.");
    }
    QStringList Published;
    try {
        Published = FetchPatchList(GeneralOptions->cAutoPatcherUpdatesUrl(), VersionText(RunningVersion()),
                                   NoCacheQuery());
    } catch (const EHTTPStatus& Answer) {
        constexpr int NotFound = 404; // no patches are published
        if (Answer.Status == NotFound)
            return;
        throw EError(
            "Сървърът не казва дали базата данни трябва да бъде обновена. Опитайте отново след малко.\r\n" +
            Answer.Message());
    }
    if (const QString Holder = LockHolder(lkPatches); !Holder.isEmpty())
        throw EError("В момента базата данни се обновява (" + Holder + "). Опитайте отново, когато свърши.");
    TAutoPatcher Patcher;
    const QStringList Pending = Patcher.GetPendingUpdates(Published);
    if (Pending.isEmpty())
        return;
    Patcher.ApplyUpdates(Pending);
    // Once one has brought the database to the new version, none is pending any more.
    if (!Patcher.Failures().isEmpty() || !Patcher.GetPendingUpdates(Pending).isEmpty())
        throw EError("Обновяването на базата данни не успя. Обадете се на поддръжката.\r\n" +
                     Patcher.Failures().join("\r\n"));
}

void CheckForPatches(QObject* Owner)
{
    if (!GeneralOptions || !AppOptions->CheckAutomaticallyForANewPatch() ||
        !AppOptions->IsLocalDatabaseHost() || !DM->MainDatabase.IsConnected())
        return;
    const auto Ask = [Folder = GeneralOptions->cAutoPatcherUpdatesUrl(),
                      Version = VersionText(RunningVersion()),
                      NoCache = NoCacheQuery()] { return FetchPatchList(Folder, Version, NoCache); };
    InBackground(Owner, Ask, [Owner](auto Answer) {
        try {
            AskWhenIdle(Owner, [Published = Answer.Take()] { OfferPatches(Published); });
        } catch (const EError&) { // the next start asks again
        }
    });
}
