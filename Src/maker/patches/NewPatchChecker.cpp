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

namespace {

void OfferPatches(const QStringList& Published)
{
    if (!DM->MainDatabase.IsConnected())
        return;
    TAutoPatcher Patcher;
    const QStringList Pending = Patcher.GetPendingUpdates(Published);
    if (Pending.isEmpty() ||
        !ConfirmWithCare("Налични са допълнителни актуализации! Желаете ли да ги приложите?"))
        return;
    try {
        Patcher.ApplyUpdates(Pending);
    } catch (const EError& Error) {
        ShowError("Грешка при обновяване: " + Error.Message());
    }
}

} // namespace

void ApplyAllPatches()
{
    if (!GeneralOptions || !DM->MainDatabase.IsConnected())
        return;
    QStringList Published;
    try {
        Published = FetchPatchList(GeneralOptions->cAutoPatcherUpdatesUrl(), VersionText(RunningVersion()),
                                   NoCacheQuery());
    } catch (const EHTTPStatus&) { // the server has none
        return;
    }
    TAutoPatcher Patcher;
    const QStringList Pending = Patcher.GetPendingUpdates(Published);
    if (Pending.isEmpty())
        return;
    Patcher.ApplyUpdates(Pending);
    if (!Patcher.GetPendingUpdates(Pending).isEmpty())
        throw EError("Обновяването на базата данни не успя. Обадете се на поддръжката.");
}

// Without the server there is nothing to offer, but one that broke off may still have to be settled.
void CheckForPatches(QObject* Owner)
{
    if (!GeneralOptions || !AppOptions->CheckAutomaticallyForANewPatch() ||
        !AppOptions->IsLocalDatabaseHost() || !DM->MainDatabase.IsConnected())
        return;
    const auto Ask = [Folder = GeneralOptions->cAutoPatcherUpdatesUrl(),
                      Version = VersionText(RunningVersion()),
                      NoCache = NoCacheQuery()] { return FetchPatchList(Folder, Version, NoCache); };
    InBackground(Owner, Ask, [Owner](auto Answer) {
        QStringList Published;
        try {
            Published = Answer.Take();
        } catch (const EError&) {
        }
        AskWhenIdle(Owner, [Published] { OfferPatches(Published); });
    });
}
