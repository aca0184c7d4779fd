#include "Src/main-window/MainFrm.h"

#include "Platform/forms/Guard.h"
#include "Platform/reports/Letterhead.h"
#include "Src/back-office/BackOffice.h"
#include "Src/back-office/backup/BackupTask.h"
#include "Src/core/CommandLine.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseBackup.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ExactClock.h"
#include "Src/core/Failures.h"
#include "Src/core/Inventorisation.h"
#include "Src/core/Messages.h"
#include "Src/core/N18Mode.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/Services.h"
#include "Src/core/users/FirstPassword.h"
#include "Src/core/users/LoginRecords.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/users/Users.h"
#include "Src/core/windows/SplashForm.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/documents/RecoveryCheck.h"
#include "Src/main-window/Backdrop.h"
#include "Src/main-window/menu/MainActions.h"
#include "Src/main-window/Notices.h"
#include "Src/main-window/Start.h"
#include "Src/main-window/StatusBar.h"
#include "Src/main-window/WhatsNewNotice.h"
#include "Src/maker/Maker.h"
#include "Src/reports/catalogue/ReportController.h"
#include "Src/reports/Reports.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/settings/SettingsNews.h"
#include "Src/shared-ui/login/LoginForm.h"
#include "Src/shared-ui/messages/SystemRecoveryWarningForm.h"
#include "Src/shared-ui/messages/VersionCheck.h"
#include "Src/stock/issues/ProtocolToSale.h"

#include <QApplication>
#include <QElapsedTimer>
#include <QEventLoop>
#include <QRandomGenerator>
#include <QTimer>

int SplashPauseMs = 500;

namespace {

// Keeps a text of the splash on the screen for long enough to be read, while the program works.
class TReadable {
public:
    TReadable() { FShown.start(); }
    ~TReadable()
    {
        QEventLoop Waiting;
        QTimer::singleShot(std::max<qint64>(SplashPauseMs - FShown.elapsed(), 0), &Waiting,
                           &QEventLoop::quit);
        Waiting.exec(QEventLoop::ExcludeUserInputEvents);
    }

private:
    QElapsedTimer FShown;
};

// Marks the barcodes that the pharmacy prints for itself.
void EnsureCompanyBarcode()
{
    constexpr int Barcodes = 65535;
    if (!QueryHasRows("SELECT 1 FROM COMPANY_DATA WHERE COMPANY_BARCODE IS NULL"))
        return;
    ChangeDatabase({lkSettings}, [] {
        ExecSQL("UPDATE COMPANY_DATA SET COMPANY_BARCODE = :BARCODE WHERE COMPANY_BARCODE IS NULL",
                {{"BARCODE", QRandomGenerator::global()->bounded(Barcodes)}});
    });
}

// Warns pharmacies that must have saved their database lately, and haven't.
void CheckArchive()
{
    if (!GeneralOptions->RequireDatabaseArchive())
        return;
    const QDateTime Last = GetLastBackupTime();
    if (!Last.isValid() || Last.daysTo(N18Now()) > GeneralOptions->DatabaseArchiveMaxAgeInDays())
        ShowWarning(
            "Задължителният архив на Базата Данни не е открит.\r\n"
            "Моля, свържете се със софтуерния отдел на КВАРНЕЛ Фарма ЕООД, \r\nза да съобщите за проблема!");
}

void TellWhatIsLeft()
{
    const QDateTime Last =
        GetQueryValue("SELECT FIRST 1 SALE_DATE FROM SALE ORDER BY SALE_DATE DESC").toDateTime();
    ShowInfo("Базата данни е възстановена от архив или нулирана.\r\n" +
             (Last.isValid() ? "Последната продажба в нея е от " + Last.toString("dd.MM.yyyy HH:mm") +
                                   ". Въведеното след това липсва."
                             : QString("В нея няма продажби.")));
}

} // namespace

bool TMainForm::Start()
{
    const TConnection Connection = ConnectWithSplash();
    if (Connection == TConnection::Falsified) {
        ShowError("Невалидна база данни! Структурата на таблиците е била променена неправомерно.");
        return false;
    }
    FBackdrop->LoadPicture();
    show();
    if (Connection == TConnection::None)
        return true;
    connect(&DM->Events, &TDatabaseEvents::Happened, this, &TMainForm::HandleDatabaseEvent,
            Qt::UniqueConnection);
    connect(&DM->MainDatabase, &TDatabase::Reconnected, this, &TMainForm::CatchUpSoon, Qt::UniqueConnection);
    if (!Guarded(SettleBrokenPatches, [] { DM->MainDatabase.Disconnect(); }))
        return true; // goes on as without a connection
    if (DM->MainDatabase.IsConnected())
        Guarded(OfferUpgrade);
    if (!DM->MainDatabase.IsConnected()) // another one has taken its place
        return Start();
    InstallFailureHandler(CheckExeVersion(true)); // first: the settings may have other columns
    EnsureCompanyBarcode();
    Guarded([this] { LoginAtStartup(); });
    if (!Guarded([this] { FGeneralOptions = std::make_unique<TAppGeneralOptions>(); })) {
        LogOut(); // goes on as without a connection
        DM->MainDatabase.Disconnect();
        return true;
    }
    ShowPharmacy();
    Inventorisation.IsActive(true);
    Inventorisation.IsImmediateActive(true);
    stbMain->UpdateInventoryStatus();
    RecordLoginStats();
    return BeginTheDay();
}

void TMainForm::NoticeNewVersion()
{
    if (!ShouldShowWhatsNew())
        return;
    auto* Notice = new TWhatsNewNotice(FBackdrop);
    connect(Notice, &TWhatsNewNotice::Opened, FActions->Find("acHWhatsNew"), &QAction::trigger);
    connect(Notice, &TWhatsNewNotice::Closed, this, [Notice] {
        Notice->hide();
        Notice->deleteLater();
        Guarded(CloseWhatsNew);
    });
    Notice->show();
}

bool TMainForm::BeginTheDay()
{
    if (GetCurrentUserID() <= 0 || std::exchange(FDayHasBegun, true))
        return true;
    if (AppOptions->UseRecoveryCheck() && !IsRecoveryCheckPassed()) {
        if (WasReplacedOnPurpose())
            TellWhatIsLeft();
        else if (!TSystemRecoveryWarningForm::ShowRecoveryWarning([] { RunRemoteSupportTool(); }))
            return false;
        SaveDocumentCountsSnapshot(); // the next start doesn't tell it again
    }
    NoticeNewVersion();
    CheckArchive();
    WarnOfFullDisk();
    Guarded(SettleInterruptedProtocolSales);
    Guarded([this] { StartServices(); });
    return true;
}

TMainForm::TConnection TMainForm::ConnectWithSplash()
{
    TSplashForm Splash;
    if (!N18Mode && AppOptions->RUDMode() > 700)
        Splash.LoadPartnerLogo();
    Splash.show();
    {
        Splash.SetStatus("Установяване на връзка с Базата Данни ...");
        const TReadable Status;
        if (!DM->ConnectDatabase()) {
            Splash.SetStatus("Връзка с Базата Данни не е установена");
            return TConnection::None;
        }
        try {
            DM->SetForcedWrites();
        } catch (const EError&) { // some servers keep this right to their administrator
        }
    }
    Splash.SetStatus("Проверка на сигурността...");
    const TReadable Status;
    return CheckRightsIntegrity() ? TConnection::Sound : TConnection::Falsified;
}

void TMainForm::LoginAtStartup()
{
    if (!EnsureFirstPassword())
        return;
    Run(Services.EnsureAuditorUser);
    TLoginForm Login(this);
    if (!Login.Execute(FCommandLine))
        return;
    CheckRightToWork(Login.UserID());
    LogIn(Login.UserID());
}

void TMainForm::LogIn(int UserID)
{
    SetCurrentUser(UserID);
    Guarded([] { AppOptions->Save(); }); // the next login begins with this user, however this run ends
    Run(Services.AuditLogin, UserID);
    N18Login(UserID);
    stbMain->ShowUser(GetUserName(UserID));
    FActions->TakeLostWindows(); // forgets those of the user before
    AwaitChangeOfRights();
}

void TMainForm::ChangeUser()
{
    CheckNothingInFront();
    if (!DM->MainDatabase.IsConnected()) { // the local settings may have been mended meanwhile
        if (!Start())
            QApplication::exit(1);
        return;
    }
    if (!EnsureFirstPassword())
        return;
    Run(Services.EnsureAuditorUser);
    TLoginForm Login(this);
    // Open windows belong to the user who leaves, and are saved in his name.
    if (!Login.Execute() || !CloseChildren())
        return;
    const int Previous = GetCurrentUserID();
    WriteLoginInfo(Previous); // nobody works until the next login
    if (Previous > 0)
        N18Logout();
    SetCurrentUser(-1);
    stbMain->ShowUser({});
    CheckRightToWork(Login.UserID());
    LogIn(Login.UserID());
    ShowPharmacy();
    if (!BeginTheDay())
        QApplication::exit(1);
}

void TMainForm::ShowPharmacy()
{
    // Once a name has been set, the system puts it behind the title of every window.
    if (!N18Mode && GeneralOptions->ApplicationTitle() != QApplication::applicationDisplayName())
        QApplication::setApplicationDisplayName(GeneralOptions->ApplicationTitle());
    const QString Name = GeneralOptions->ChainName();
    const QString Chain = !GeneralOptions->WorkingMode.UseVirelan() ? QString()
                          : Name.isEmpty()                          ? QString(" - Верига")
                                                                    : " - Верига - " + Name;
    const QString Site = StartValues.IsOrderMode // the pharmacy's own window may be open beside it
                             ? QString(" - заявки от името на клиент %1").arg(StartValues.SiteID)
                             : QString();
    setWindowTitle(QApplication::applicationDisplayName() + Chain + Site);
    FBackdrop->ShowPharmacy();
    Letterhead = GeneralOptions->PHARMACY_NAME();
    const bool HasUser = GetCurrentUserID() > 0;
    if (HasUser) {
        const bool IsFirst = !ReportController;
        StartReports(this);
        if (IsFirst && Services.FillReportMenu)
            Services.FillReportMenu(*FActions->FindMenu("Справки")); // from now on it follows the catalogue
    }
    FActions->RefreshShown();
    if (HasUser)
        FNotices->Start();
}

void TMainForm::StartServices()
{
    Run(Services.CheckForUpdates); // first: a new version may mend what keeps others from starting
    ResyncClientTimestampDelta();
    Run(Services.InitVerification);

    if (AppOptions->AutoOrderFilesCheckNo() > 0 && !StartValues.IsOrderMode)
        FDeliveryFiles.StartAutoDeliveryFilesChecker();
    if (HasSwitch(FCommandLine, "-o1") || HasSwitch(FCommandLine, "-o2"))
        FActions->Find("acInternetOrder")->Execute();
    if (AppOptions->EnableNewsCheck())
        Run(Services.CheckNews,
            [Notices = QPointer(FNotices)](int Count, bool Important, const QDateTime& Newest) {
                if (Notices)
                    Notices->SetNewsInfo(Count, Important, Newest);
            });
    if (AppOptions->AdvancedOptions()->DoLocalBackupCopy() && GeneralOptions->EnableScheduledBackups())
        FBackupTask = StartBackupTask();
    Run(Services.CheckPersonalData);
    Run(Services.CheckFundUpdates);
    Run(Services.UpdateCardProducts);
}
