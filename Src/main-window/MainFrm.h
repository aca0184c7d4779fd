#pragma once

#include "Library/settings/FormStore.h"
#include "Platform/forms/MainFrame.h"
#include "Platform/system/ShutdownDelay.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/DeliveryFiles.h"
#include "Src/core/SalesTotalInfo.h"
#include "Src/core/windows/MainWindow.h"
#include "Src/counter/closing/WaitingScans.h"
#include "Src/main-window/UpdateRequest.h"
#include "Src/nomenclatures/lookups/MisplacedScans.h"

#include <QTimer>

class TAppGeneralOptions;
class TBackdrop;
class TBackupTask;
class TMainActions;
class TMainStatusBar;
class TNotices;
struct TRestore;

// The program's window. It starts the work of the day (MainFrm_Start.cpp) and ends
// it (MainFrm_Close.cpp), hears what other workstations tell (MainFrm_Events.cpp),
// and opens everything that the table of MainMenu.cpp lists.
class TMainForm : public TMainFrame, public IMainWindow {
    Q_OBJECT

public:
    explicit TMainForm(const QStringList& CommandLine = {});
    ~TMainForm() override;

    // Connects, shows the window, logs somebody in and gets everything going. False when the program has to
    // end; without a connection it stays, empty, so that the user can mend the local settings.
    bool Start();

    void ChangeUser();
    void ShowAbout();
    void ShowLocalSettings();
    void ShowGeneralSettings();
    void EditExtendedSetting();
    void ClearDatabase();
    bool RestoreDatabase(); // false when the user gave up
    void RestoreFrom(const TRestore& Restore);
    void ImportData(); // that another program has left
    void ToggleCashBookInMenu();
    void TogglePriceListsInMenu();
    void ShowLoginStatistics();
    void ShowShortcuts();
    void ClearSaleTotal();
    void ShowNews();
    void Exit() { close(); }
    void LeaveWithSystem(); // which is being switched off, and waits for this program

    void HandleDatabaseEvent(const QString& Name);
    void CatchUpSoon(); // learns what other workstations did while this one had no database

    void ShowMDIChild(TForm* Form) override;
    bool ShowMDIChildByName(const QString& Name) override { return BringForward(Name); }
    TForm* FindMDIChildByName(const QString& Name) const override { return FindChild(Name); }
    void BeginProgress(const QString& Text) override;
    void SetProgress(int Percent) override;
    void EndProgress() override;

    TMainActions& Actions() const { return *FActions; }

protected:
    bool CloseQuery() override;

private:
    enum class TConnection { None, Falsified, Sound };
    TConnection ConnectWithSplash();
    void LoginAtStartup();
    void LogIn(int UserID);
    void LogOut();
    void ShowPharmacy();
    void FollowSettings(); // takes over new settings as soon as no document is open
    void AwaitChangeOfRights();
    bool BeginTheDay(); // once, for the first user who logs in; false when the program has to end
    void NoticeNewVersion();
    void StartServices();
    bool CloseWithConnections();
    void ConnectAnew(const std::function<void()>& Meanwhile = {}); // the day begins anew, with another login

    void FollowAddress(const QVariantList& Before);

    void CloseForUpdate();
    void CloseForSystem();
    bool UserWantsToLeave() const;

    const QStringList FCommandLine;
    QTimer FRightsTimer;
    bool FDayHasBegun = false;
    bool FClosingForUpdate = false;
    std::optional<TShutdownDelay> FShutdownDelay;
    std::unique_ptr<TAppGeneralOptions> FGeneralOptions;
    std::unique_ptr<TBackupTask> FBackupTask;
    TDVFormStore FFormStore{*this};
    TSalesTotalInfo FSalesTotalInfo;
    TDeliveryFilesWatch FDeliveryFiles;
    TWaitingScans FWaitingScans;
    TMisplacedScans FMisplacedScans;
    TUpdateRequest FUpdateRequest{*this};
    TMainActions* FActions;
    TNotices* FNotices;
    TMainStatusBar* stbMain;
    TBackdrop* FBackdrop;
};
