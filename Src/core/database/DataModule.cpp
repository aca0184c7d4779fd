#include "Src/core/database/DataModule.h"

#include "Platform/db/DatabaseError.h"
#include "Platform/forms/FileDialogs.h"
#include "Platform/grid/Export.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/workstation/AppOptions.h"

#include <QDir>
#include <QFileInfo>

TDM* DM = nullptr;

namespace {

// The events of other workstations that this one acts on.
const QStringList EventNames = {"INV_START",      "INV_END",        "INV_REFRESH",    "IMED_INV_START",
                                "IMED_INV_END",   "VERMAK_START",   "VERMAK_END",     "TVN2_UPDATE",
                                "LAST_UPD_DRUGS", "LAST_UPD_D_DIS", "LAST_UPD_D_PRE", "LAST_UPD_D_AGE",
                                "LAST_UPD_DISEA", "LAST_UPD_STICK", "LAST_UPD_M_AGE", "CNTRL_TRANSFER",
                                "PARTNER_ORDER",  "QRN_RECEIVED",   "QRN_PROCESSED",  "EMVS_BO_REG",
                                "TVNC_START",     "TNVC_UPDATE",    "TVNC_RESTART",   "SETTINGS"};

} // namespace

TDM::TDM(QObject* Owner) : QObject(Owner)
{
    DM = this;
}

TDM::~TDM()
{
    DM = nullptr;
}

void TDM::Connect(const QString& Path, const QString& User, const QString& Password)
{
    MainDatabase.Connect(Path, User, Password);
    BeginWork();
}

void TDM::Reconnect()
{
    MainDatabase.Reconnect();
    BeginWork();
}

void TDM::BeginWork()
{
    try {
        MainTransaction.Start();
        FirstValue(MainTransaction, "SELECT FIRST 1 ID FROM APP_USER"); // some may connect, but not read
        MainDatabase.WatchServer();
        ListenToOthers(Events);
    } catch (...) { // half a connection is worth nothing
        MainDatabase.Disconnect();
        throw;
    }
}

void ListenToOthers(TDatabaseEvents& Events)
try {
    Events.Listen(EventNames);
} catch (const EDatabaseError& Error) {
    if (!Error.IsConnectionLost())
        throw;
    throw EDatabaseError(
        "Сървърът на базата данни отговаря, но съобщенията му не стигат до този компютър. "
        "Задайте в неговия firebird.conf порт RemoteAuxPort и го разрешете в защитната стена.",
        Error.ServerText(), Error.Code(), Error.SqlCode());
}

bool TDM::ConnectDatabase()
{
    try {
        Connect(AppOptions->GetDatabasePath(), AppOptions->DatabaseUser(),
                AppOptions->DatabasePassword().Reveal());
        return true;
    } catch (const EDatabaseError& Error) {
        if (AppOptions->DatabaseHostName().isEmpty() && AppOptions->DatabaseFolder().isEmpty()) {
            ShowInfo(
                "Още не е посочено къде е базата данни.\r\nВъведете го в Настройки > Локални настройки.");
            return false;
        }
        if (IsDatabaseMissing() && Error.IsLoginRefused()) {
            ShowInfo(
                "Сървърът на базата данни не приема паролата.\r\nВъведете в Настройки > Локални настройки "
                "паролата за SYSDBA, която инсталаторът на Firebird е поискал.");
            return false;
        }
        if (IsDatabaseMissing() && Error.Code() != 0 && !Error.IsConnectionLost()) {
            ShowInfo("В папката " + QDir::toNativeSeparators(QFileInfo(DatabaseFile()).path()) +
                     " още няма база данни.\r\nОтворете Настройки > Локални настройки и натиснете "
                     "„Възстанови от архив“. Новата аптека започва с „Празна аптека“, а която вече е "
                     "работила, с последния си архив.");
            return false;
        }
        ShowErrorFmt("Грешка при свързването с Базата Данни!\r\n"
                     "Компютър: %s\r\nПът до БД: %s\r\n\r\nГрешка: %s",
                     {AppOptions->DatabaseHostName(), DatabaseFile(), Error.Message()});
        return false;
    }
}

void TDM::SetForcedWrites()
{
    if (FirstValue(MainTransaction, "SELECT MON$FORCED_WRITES FROM MON$DATABASE") == 1)
        return;
    DatabaseServices().SetForcedWrites(DatabaseFile(), true);
}

TDatabaseService DatabaseServices()
{
    const bool IsLocal = AppOptions->IsLocalDatabaseHost();
    const QString Host = IsLocal && AppOptions->UseLocalIfServer() ? QString()
                         : IsLocal                                 ? QString("127.0.0.1")
                                                                   : AppOptions->DatabaseHostName();
    return TDatabaseService(Host, AppOptions->DatabaseUser(), AppOptions->DatabasePassword().Reveal());
}

QString DatabaseFile()
{
    return TAppOptions::MakeDatabasePath({}, AppOptions->DatabaseFolder(), true);
}

qint64 TDM::GetNextInvoiceNo()
{
    qint64 Number = 0;
    ChangeDatabase({},
                   [&] { Number = GetQueryValue("EXECUTE PROCEDURE SP_GET_NEXT_INVOICE_NO").toLongLong(); });
    return Number;
}

bool TDM::ExportGridToFile(const TGrid& Grid)
{
    const QString Path =
        AskSaveFile("Запис на таблицата", "File1.xls",
                    {"Таблица на Excel (*.xls)", "Форматиран текст (*.rtf)", "Уеб страница (*.htm *.html)",
                     "Текст (*.txt)", "Текст с разделители (*.csv)"});
    if (Path.isEmpty())
        return false;
    ExportGrid(Grid, Path);
    return true;
}

// Only a file missing from a list proves it: a folder that can't be listed gives an empty one.
bool IsDatabaseMissing()
{
    const QFileInfo File(DatabaseFile());
    const QStringList Names = File.dir().entryList();
    return AppOptions->IsLocalDatabaseHost() && !Names.isEmpty() &&
           !Names.contains(File.fileName(), Qt::CaseInsensitive);
}

TFileAccess AccessOfDatabase()
{
    return AppOptions->IsLocalDatabaseHost() ? TFileAccess::Of(DatabaseFile()) : TFileAccess();
}

std::optional<TFileAccess> AccessOfBackup(const QString& FileName)
{
    return AccessOfDatabase().ForFile(
        FileName, AppOptions->IsLocalDatabaseHost() ? DatabaseFile() : TAppOptions::ProgramFolder());
}
