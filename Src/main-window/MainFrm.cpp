#include "Src/main-window/MainFrm.h"

#include "Platform/forms/HeldTimers.h"
#include "Src/back-office/BackOffice.h"
#include "Src/back-office/backup/BackupTask.h"
#include "Src/core/CommandLine.h"
#include "Src/core/Failures.h"
#include "Src/core/Services.h"
#include "Src/core/users/Session.h"
#include "Src/core/windows/Shortcuts.h"
#include "Src/core/windows/SplashForm.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/main-window/Backdrop.h"
#include "Src/main-window/menu/MainActions.h"
#include "Src/main-window/menu/MainToolbar.h"
#include "Src/main-window/Notices.h"
#include "Src/main-window/StatusBar.h"
#include "Src/maker/Maker.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/settings/SettingsNews.h"
#include "Src/shared-ui/forms/ShortcutsForm.h"
#include "Src/shared-ui/forms/Today.h"
#include "Src/shared-ui/login/LoginStatsDialog.h"

TMainForm::TMainForm(const QStringList& CommandLine)
    : TMainFrame("Таворин"),
      FCommandLine(CommandLine),
      FActions(new TMainActions(*this)),
      stbMain(new TMainStatusBar),
      FBackdrop(new TBackdrop)
{
    MainWindow = this;
    StartValues = TStartValues::Read(CommandLine);
    SetPasswordForStart({}); // programs that this one starts needn't know it
    InstallShortcuts(*this);
    setObjectName("MainForm");
    addToolBar(new TMainToolbar(*FActions));
    setStatusBar(stbMain);
    SetEmptyPage(FBackdrop);
    FFormStore.StoredProps |= sfpState;
    FFormStore.DefaultWidth = 1024;
    FFormStore.DefaultHeight = 720;
    FFormStore.OnRestoreSettings = [this](TSettings& R) {
        if (isMinimized() || !R.Has({}, "State"))
            setWindowState(Qt::WindowMaximized);
    };
    FNotices = new TNotices(*FActions, this);
    connect(FBackdrop, &TBackdrop::ChainOpened, FActions->Find("acCentralTransfer"), &TAction::Execute);
    ReturnToBackup = [this](const QString& Backup) { RestoreFrom({Backup}); };
    EndForUpdate = [this] { CallSoon(this, [this] { CloseForUpdate(); }); };
    connect(&FUpdateRequest, &TUpdateRequest::CloseNow, this, &TMainForm::CloseForUpdate);
    connect(&FDeliveryFiles, &TDeliveryFilesWatch::Received, FNotices,
            &TNotices::TellOfReceivedDeliveryFiles);
    FRightsTimer.setSingleShot(true);
    connect(&FRightsTimer, &QTimer::timeout, this, [this] {
        NoteNewSettings();
        FollowSettings();
    });
    OnNextDay(*this, [] {
        if (GetCurrentUserID() > 0)
            Insist([] { Run(Services.ChangeFundPacks); });
    });
}

TMainForm::~TMainForm()
{
    MainWindow = nullptr;
    ReturnToBackup = {};
    EndForUpdate = {};
}

void TMainForm::ShowAbout()
{
    TSplashForm About;
    if (GeneralOptions)
        About.SetDBVersion(QString("%1.%2.%3.%4")
                               .arg(GeneralOptions->VER_MAJOR())
                               .arg(GeneralOptions->VER_MINOR())
                               .arg(GeneralOptions->VER_RELEASE())
                               .arg(GeneralOptions->VER_BUILD()));
    About.ShowModal();
}

void TMainForm::ShowLoginStatistics()
{
    TLoginStatsDialog().ShowModal();
}

void TMainForm::ShowShortcuts()
{
    ShowShortcutsForm();
}

void TMainForm::ShowNews()
{
    ::ShowNews(FNotices->NewestNews());
}

void TMainForm::ClearSaleTotal()
{
    if (!AppOptions->AdvancedOptions()->ClearTotalSaleValueOnClientChange())
        FSalesTotalInfo.Clear();
}

void TMainForm::ShowMDIChild(TForm* Form)
{
    if (Form->objectName().isEmpty() || !BringForward(Form->objectName()))
        return ShowChild(Form);
    delete Form;
}

void TMainForm::BeginProgress(const QString& Text)
{
    stbMain->BeginProgress(Text);
}

void TMainForm::SetProgress(int Percent)
{
    stbMain->SetProgress(Percent);
}

void TMainForm::EndProgress()
{
    stbMain->EndProgress();
}
