#include "Src/main-window/MainFrm.h"

#include "Platform/forms/Action.h"
#include "Platform/forms/Guard.h"
#include "Src/back-office/BackOffice.h"
#include "Src/back-office/backup/BackupTask.h"
#include "Src/core/Messages.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/data-import/DataImport.h"
#include "Src/main-window/Backdrop.h"
#include "Src/main-window/EnvVarForm.h"
#include "Src/main-window/menu/MainActions.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/settings/AppOptionsDialog.h"
#include "Src/settings/SettingsNews.h"

#include <QApplication>

// The local settings that together name the database.
static constexpr const char* AddressOfDatabase[] = {"DatabaseHostName", "DatabaseFolder", "UseLocalIfServer",
                                                    "DatabaseUser"};

static QVariantList ReadAddressOfDatabase()
{
    QVariantList Address;
    for (const char* Part : AddressOfDatabase)
        Address += AppOptions->property(Part);
    return Address;
}

void TMainForm::ShowLocalSettings()
{
    TAppOptionsDialog::IsImportRequested = TAppOptionsDialog::IsRestoreRequested = false;
    const QVariantList AddressBefore = ReadAddressOfDatabase();
    const bool IsConfirmed = AppOptions->Execute();
    FBackdrop->LoadPicture();
    if (TAppOptionsDialog::IsImportRequested)
        FActions->Find("acImportRodev")->Execute();
    if (TAppOptionsDialog::IsRestoreRequested && RestoreDatabase())
        return;
    if (DM->MainDatabase.IsConnected())
        FollowAddress(AddressBefore);
    else if (IsConfirmed && !TAppOptionsDialog::IsRestoreRequested)
        ChangeUser();
}

// Connects to the database that the settings name now, or puts the old names back: backups are made of the
// named database, so it must be the one that is worked with.
void TMainForm::FollowAddress(const QVariantList& Before)
{
    if (ReadAddressOfDatabase() == Before)
        return;
    if (CloseChildren())
        return ConnectAnew();
    for (int Part = 0; Part < Before.size(); ++Part)
        AppOptions->setProperty(AddressOfDatabase[Part], Before[Part]);
    AppOptions->SaveWithBackup();
    ShowInfo("Работата продължава с досегашната база данни: има незаписани документи.\r\nПриключете ги и "
             "сменете базата данни отново.");
}

void TMainForm::ShowGeneralSettings()
{
    if (GeneralOptions->Execute())
        ShowPharmacy();
}

void TMainForm::EditExtendedSetting()
{
    if (!EditNamedSetting())
        return;
    GeneralOptions->Load();
    PostDatabaseEvent(SettingsEvent);
    ShowPharmacy();
}

// For work beside which there may be no other connection. Closed lists would otherwise keep those of their
// searches until the program comes to rest.
bool TMainForm::CloseWithConnections()
{
    const bool AreClosed = CloseChildren();
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    return AreClosed;
}

void TMainForm::ClearDatabase()
{
    if (!CloseWithConnections())
        return;
    ::ClearDatabase();
    ShowPharmacy();
}

bool TMainForm::RestoreDatabase()
{
    if (!CloseChildren()) // what they save belongs into the backup that is made first
        return false;
    const TRestore Restore = PrepareRestore();
    if (Restore.BackupFile.isEmpty())
        return false;
    RestoreFrom(Restore);
    return true;
}

// Begins the day anew, since users and settings are those of the backup.
void TMainForm::RestoreFrom(const TRestore& Restore)
{
    ConnectAnew([&] {
        ::RestoreDatabase(Restore);
        ShowInfo("Базата данни е възстановена.");
    });
}

void TMainForm::ImportData()
{
    if (CloseWithConnections() && ImportFromOtherProgram())
        ConnectAnew();
}

void TMainForm::ConnectAnew(const std::function<void()>& Meanwhile)
{
    const bool HadBackupTask = std::exchange(FBackupTask, nullptr) != nullptr;
    LogOut();
    FGeneralOptions.reset();
    DM->MainDatabase.Disconnect();
    if (Meanwhile)
        Guarded(Meanwhile);
    if (!Start())
        QApplication::exit(1);
    else if (HadBackupTask && DM->MainDatabase.IsConnected())
        FBackupTask = StartBackupTask();
}

void TMainForm::ToggleCashBookInMenu()
{
    const bool Shown = !GeneralOptions->ShowCashBookInMenu();
    GeneralOptions->SetShowCashBookInMenu(Shown);
    GeneralOptions->Save();
    ShowPharmacy();
    ShowInfo(Shown ? "Опция \"Касова книга\" е добавена в меню \"Продажби\"."
                   : "Опция \"Касова книга\" е премахната от меню \"Продажби\".");
}

void TMainForm::TogglePriceListsInMenu()
{
    const bool Shown = !GeneralOptions->ShowSupplierPriceLists();
    GeneralOptions->SetShowSupplierPriceLists(Shown);
    GeneralOptions->Save();
    ShowPharmacy();
    ShowInfo(Shown ? "Подменю \"Ценови листи\" е добавено към меню Настройки."
                   : "Подменю \"Ценови листи\" е премахнато от меню Настройки.");
}
