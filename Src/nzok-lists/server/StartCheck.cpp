// Looks for due lists as soon as the program has started.

#include "Platform/forms/Background.h"
#include "Src/core/Messages.h"
#include "Src/core/windows/IdleQuestions.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/nzok-lists/FundLists.h"
#include "Src/nzok-lists/server/ListDownloads.h"
#include "Src/nzok-lists/server/UpdateServer.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QApplication>
#include <QTemporaryDir>

namespace {

void OfferUpdates()
{
    const QString Message = "Съществуват неприложени актуализационни файлове по НЗОК!";
    if (IsVirelanMode())
        ShowInfo(Message); // the chain's centre applies the lists
    else if (Confirm(Message + "\rЖелаете ли да ги приложите?"))
        ExecuteNZOKFilesUpdater();
}

// Asks only once, even after two logins.
void OfferUpdatesWhenIdle()
{
    static bool IsWaiting = false;
    if (std::exchange(IsWaiting, true))
        return;
    AskWhenIdle(qApp, [] {
        IsWaiting = false;
        OfferUpdates();
    });
}

} // namespace

void CheckFundUpdates()
{
    if (!AppOptions->EnableAutoNZOKUnAppliedActualizationsChecker())
        return;
    const auto Ask = [Address = FundFileAddress(UpdatesPack)] {
        const QTemporaryDir Folder;
        return ReadOfferedUpdates(FetchFundFileFrom(Address, Folder.path()));
    };
    InBackground(qApp, Ask, [](auto Offered) {
        try {
            if (!DueUpdates(Offered.Take()).empty())
                OfferUpdatesWhenIdle();
        } catch (const EError&) { // the next start asks again, or the user
        }
    });
}
