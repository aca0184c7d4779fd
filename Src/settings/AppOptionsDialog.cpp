#include "Src/settings/AppOptionsDialog.h"

#include "Platform/db/Database.h"
#include "Platform/db/DatabaseError.h"
#include "Platform/db/Routines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/Messages.h"
#include "Src/core/users/UserRights.h"

#include <QDir>
#include <QEventLoop>
#include <QFile>
#include <QTimer>

// Checks that events of other workstations arrive: they
// come through another port of the server than its answers.
static void AwaitNews(TDatabase& Database)
{
    constexpr std::chrono::seconds Patience(5);
    const QString Own = "CONNECTION_TEST";
    TDatabaseEvents News(Database);
    ListenToOthers(News);
    News.Listen({Own});
    QEventLoop Waiting;
    QObject::connect(&News, &TDatabaseEvents::Happened, &Waiting, &QEventLoop::quit);
    QTimer::singleShot(Patience, &Waiting, [&] { Waiting.exit(1); });
    TTransaction Telling(Database);
    Execute(Telling, "EXECUTE BLOCK AS BEGIN POST_EVENT '" + Own + "'; END");
    Telling.Commit();
    if (Waiting.exec(QEventLoop::ExcludeUserInputEvents) != 0)
        throw EError("Сървърът на базата данни отговаря, но съобщенията му не стигат до този компютър. "
                     "Разрешете в защитната стена порта RemoteAuxPort от неговия firebird.conf.");
}

TAppOptionsDialogForm::TAppOptionsDialogForm(TDVDialog& Dialog) : TDVDialogFrm(Dialog)
{
    NeedsWindow(*acCheckFiscalDevice, SettingsWindows.CheckFiscalDevice);
    NeedsWindow(*acFiscalDeviceSettings, SettingsWindows.FiscalDeviceSettings);
    NeedsWindow(*acEMVSSettings, SettingsWindows.EMVSSettings);
    NeedsWindow(*acEMVSTest, SettingsWindows.EMVSTest);
    // A database that no longer opens can't tell who has the right.
    acRestoreDatabase->OnUpdate = [this] {
        acRestoreDatabase->setEnabled(DM && (!DM->MainDatabase.IsConnected() || HasRight(raRestore)));
    };
    constexpr int raClearDatabase = 2550; // the import takes the place of all that there is
    acImportSorvaneData->Right = raClearDatabase;
    Pages->Add("База данни", {acTestConnection, acRestoreDatabase});
    Pages->Add("Фискално устройство", {acCheckFiscalDevice, acFiscalDeviceSettings});
    if (SettingsWindows.CompleteFiscalPage)
        SettingsWindows.CompleteFiscalPage(*Pages);
    Pages->Add("Рецепти", {acEMVSSettings, acEMVSTest});
    Pages->Add("Админ", {lblImportSorvaneData, acImportSorvaneData});
    Lay({{Pages}});
}

// Tests the connection with what stands in the entries now. A failure says nothing about the connection with
// which the program works.
void TAppOptionsDialogForm::acTestConnectionExecute()
try {
    const auto Text = [this](const QString& Name) { return Pages->Entered(Name).toString(); };
    TDatabase Database;
    Database.Connect(TAppOptions::MakeDatabasePath(Text("DatabaseHostName"), Text("DatabaseFolder"),
                                                   Pages->Entered("UseLocalIfServer").toBool()),
                     Text("DatabaseUser"), Pages->Entered("DatabasePassword").value<TSecret>().Reveal());
    AwaitNews(Database);
    TTransaction Reading(Database);
    ShowInfo("Връзката е успешна.\r\nАптека: " +
             FirstValue(Reading, "SELECT FIRST 1 PHARMACY_NAME FROM COMPANY_DATA").toString());
} catch (const EDatabaseError& Failure) {
    if (Failure.IsFileMissing())
        ShowInfo(QString("Сървърът приема паролата, но в папката „%1“ няма база данни. Проверете папката.\r\n"
                         "Новата аптека започва с бутона „Възстанови от архив“.")
                     .arg(Pages->Entered("DatabaseFolder").toString()));
    else
        ShowError(Failure.Message());
}

void TAppOptionsDialogForm::acRestoreDatabaseExecute()
{
    if (Pages->Entered("DatabaseFolder")
            .toString()
            .isEmpty()) // the server would choose one that nobody finds again
        throw EError("Въведете първо папката, в която ще е базата данни.");
    TAppOptionsDialog::IsRestoreRequested = true;
    CloseWith(mrOk);
}

void TAppOptionsDialogForm::acImportSorvaneDataExecute()
{
    TAppOptionsDialog::IsImportRequested = true;
    CloseWith(mrCancel);
}

TAppOptionsDialog::TAppOptionsDialog()
{
    Caption = "Локални настройки";
    DlgWidth = 960;
    DlgHeight = 640;
}

std::unique_ptr<TDVDialogFrm> TAppOptionsDialog::CreateForm()
{
    return std::make_unique<TAppOptionsDialogForm>(*this);
}

// Asks before the settings name a folder without a database. Only a new pharmacy has none yet, and restores
// its first one by a button of this window.
void TAppOptionsDialog::CheckForm()
{
    const TSettingsPages& Pages = *static_cast<TAppOptionsDialogForm&>(*GetForm()).Pages;
    const QString Folder = Pages.Entered("DatabaseFolder").toString();
    const QString File = TAppOptions::MakeDatabasePath({}, Folder, true);
    const bool IsHere =
        TAppOptions::MakeDatabasePath(Pages.Entered("DatabaseHostName").toString(), Folder, true) == File;
    if (IsRestoreRequested || Folder == AppOptions->DatabaseFolder() || !IsHere || QFile::exists(File))
        return;
    if (!ConfirmWithCare(QString("В папката „%1“ няма база данни.\r\nНовата аптека започва с бутона "
                                 "„Възстанови от архив“.\r\n\r\nЖелаете ли да запишете тази папка?")
                             .arg(QDir::toNativeSeparators(Folder))))
        throw EAbort();
}

void TAppOptionsDialog::ApplyForm()
{
    static_cast<TAppOptionsDialogForm&>(*GetForm()).Pages->Apply();
    AppOptions->SaveWithBackup();
    AppOptions->TakeEffect();
}
