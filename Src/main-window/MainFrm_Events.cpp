#include "Src/main-window/MainFrm.h"

#include "Platform/db/DatabaseError.h"
#include "Platform/forms/HeldTimers.h"
#include "Platform/forms/Work.h"
#include "Src/core/ExactClock.h"
#include "Src/core/Inventorisation.h"
#include "Src/core/Messages.h"
#include "Src/core/N18Mode.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/Services.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/windows/FormMessage.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/main-window/menu/MainActions.h"
#include "Src/main-window/Notices.h"
#include "Src/main-window/StatusBar.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/settings/SettingsNews.h"

#include <QApplication>
#include <QTimer>

void TMainForm::HandleDatabaseEvent(const QString& Name)
{
    if (Name == "TVN2_UPDATE")
        return FUpdateRequest.ShowUpdateRequestPopup();
    if (GetCurrentUserID() <= 0 || !GeneralOptions) // the settings are still being read
        return;
    Inventorisation.HandleDatabaseEvent(Name);
    stbMain->UpdateInventoryStatus();
    if (Name == "VERMAK_START" || Name == "VERMAK_END")
        stbMain->UpdateChainFeedStatus(Name == "VERMAK_START");
    PostDatabaseEventToForms();

    if (Name == SettingsEvent) {
        NoteNewSettings();
        FollowSettings();
    }
    if (Name.startsWith("LAST_UPD_"))
        GeneralOptions->ReloadNZOKUpdateDates();
    if (Name == "LAST_UPD_DRUGS" && AppOptions->IsLocalDatabaseHost())
        Run(Services.UpdateFundNotes);
    else if (Name == "CNTRL_TRANSFER")
        FNotices->RaiseCentralTransferNotice();
    else if (Name == "PARTNER_ORDER")
        FNotices->CountPartnerOrder();
    else if (Name == "QRN_RECEIVED")
        FNotices->CountPharmacyOrder();
    else if (Name == "QRN_PROCESSED")
        FNotices->CountCentralStoreOrder();
    else if (Name == "EMVS_BO_REG")
        FNotices->RefreshVerificationNotice(true);
    else if (Name == "TVNC_START" || Name == "TNVC_UPDATE" || Name == "TVNC_RESTART")
        Run(Services.RunGateway, Name);
}

// Does what the missed events of others would have done, and tells the new connection who the user is.
void TMainForm::CatchUpSoon()
{
    CallSoon(this, [this] {
        if (GetCurrentUserID() <= 0 || !GeneralOptions)
            return;
        N18Login(GetCurrentUserID());
        ResyncClientTimestampDelta();
        Inventorisation.IsActive(true);
        Inventorisation.IsImmediateActive(true);
        HandleDatabaseEvent(SettingsEvent);
    });
}

// A right that holds for a period begins and ends without an event.
void TMainForm::AwaitChangeOfRights()
{
    constexpr qint64 Longest = 3'600'000; // the clock may be set meanwhile
    const QDateTime Next = NextChangeOfRights();
    FRightsTimer.stop();
    if (Next.isValid())
        FRightsTimer.start(int(std::min(N18Now().msecsTo(Next) + 1000, Longest)));
}

void TMainForm::FollowSettings()
{
    if (QApplication::activeModalWidget() || TWork::IsAnyWaiting()) {
        QTimer::singleShot(1000, this, &TMainForm::FollowSettings);
        return;
    }
    try {
        TakeNewSettings(); // unless a new sale or prescription has done so already
        if (!GeneralOptions)
            return;
        ShowPharmacy();
        for (const QString& Lost : FActions->TakeLostWindows())
            for (TForm* Window : Children())
                if (Window->objectName().startsWith(Lost))
                    CloseChild(Window);
        AwaitChangeOfRights();
    } catch (const EDatabaseError&) { // says nothing of him; once a lost connection is back, this runs again
        throw;
    } catch (const EError& Refusal) { // the user has been dismissed
        constexpr std::chrono::seconds Patience(30);
        ShowError(Refusal.Message());
        if (!CloseChildren()) { // he may finish what is before him
            QTimer::singleShot(Patience, this, &TMainForm::FollowSettings);
            return;
        }
        LogOut();
        ChangeUser();
    }
}
