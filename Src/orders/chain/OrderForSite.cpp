#include "Src/orders/chain/OrderForSite.h"

#include "Library/dialogs/MemoDialog.h"
#include "Platform/forms/FileDialogs.h"
#include "Platform/system/Process.h"
#include "Src/core/CommandLine.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/orders/distributor/DistributorFile.h"
#include "Src/orders/files/OrderFile.h"
#include "Src/orders/internet/ServiceOrder.h"
#include "Src/orders/services/ServiceSettings.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QCoreApplication>
#include <QDir>
#include <QProcess>
#include <QRegularExpression>
#include <QScopeGuard>

static const char SiteProperty[] = "OrderSite";

QString OrderSiteOf(const TOrderWindow& Window)
{
    return Window.property(SiteProperty).toString();
}

void SetOrderSite(TOrderWindow& Window, const QString& Name)
{
    Window.setProperty(SiteProperty, Name);
}

std::optional<TOrderSite> ChooseOrderSite(TOrderWindow& Window, const QString& Supplier, bool IsQuiet)
{
    const QString Name = OrderSiteOf(Window);
    const std::optional<TOrderSite> Current = FindOrderSite(Name);
    if (Current &&
        (IsQuiet ||
         Confirm(Format("Заявката към доставчик \"%s\" ще бъде изпратена от името на обект \"%s\"?",
                        {Supplier, Name}))))
        return Current;
    const std::optional<TOrderSite> Chosen = SelectOrderSite(Name);
    if (Chosen)
        SetOrderSite(Window, Chosen->Name);
    return Chosen;
}

void LogInAsSite(const TOrderSite& Site, TWSOrderSettings& Settings)
{
    TWSOrderChainObjectSettings Login;
    if (!Login.LoadFor(Site.ID, Settings.SupplierID())) {
        ShowWarning(Format("Не са намерени клиентски данни за обект \"%s\" към доставчик \"%s\"!\r\nЩе бъдат "
                           "използвани данни от настройките в номенклатура доставчици.",
                           {Site.Name, GetSupplierName(Settings.SupplierID())}));
        return;
    }
    Settings.SetSiteID(Site.ID);
    Settings.SetUserName(Login.UserName());
    Settings.SetPwd(Login.Pwd());
    Settings.SetCustomerCode(Login.CustomerCode());
    Settings.SetStoreCode(Login.StoreCode());
}

// A free name for the file. Orders of the same second get the names of the next seconds.
static QString NewSiteOrderFile()
{
    QDateTime Moment = N18Now();
    QString FileName;
    do {
        FileName = OrderFilePath(Moment.toString("'QUARNEL_'ddMMyyyyHHmmss'.XML'"));
        Moment = Moment.addSecs(1);
    } while (QFile::exists(FileName));
    return FileName;
}

// The words of the template, with the values in place of their marks. Each stays one argument, whatever the
// value holds. The password goes another way, since everybody at the computer can read a command line.
QStringList ArgumentsForSite(const TWSOrderChainObjectSettings& Login, const QString& FileName,
                             TDeliveryKind Store)
{
    const std::pair<QString, QString> Values[] = {{"[$DEL_TYPE$]", Store == dkNZOK ? "2" : "1"},
                                                  {"[$ORDER_FILE$]", QDir::toNativeSeparators(FileName)},
                                                  {"[$PH_CODE$]", Login.UserName()}};
    QStringList Arguments;
    for (QString Word : QProcess::splitCommand(GeneralOptions->QuarnelOrderTvnCallParams())) {
        if (Word.compare("[$PH_PASS$]", Qt::CaseInsensitive) == 0) {
            if (!Arguments.isEmpty())
                Arguments.removeLast(); // removes the password's switch
            continue;
        }
        for (const auto& [Mark, Value] : Values)
            Word.replace(Mark, Value, Qt::CaseInsensitive);
        Arguments += Word;
    }
    if (!StartValues.SettingsFileName.isEmpty())
        Arguments += {"-s", StartValues.SettingsFileName};
    return Arguments;
}

QString StartOrderForSite(const TOrderSite& Site, const std::vector<TWanted>& Wanted, TDeliveryKind Store)
{
    TWSOrderChainObjectSettings Login;
    if (!Login.LoadFor(Site.ID, GetDistributorSupplierID()))
        throw EError("Няма клиентски данни за обект \"" + Site.Name +
                     "\" при дистрибутора. Въведете ги в \"Доставчици\", \"Обекти\".");
    const QString FileName = NewSiteOrderFile();
    WriteDataPacket(FileName, {.Store = Store, .Lines = Wanted}, false);
    SetPasswordForStart(Login.Pwd());
    const auto After = qScopeGuard([] { SetPasswordForStart({}); });
    if (!TProcess().Start(QCoreApplication::applicationFilePath(),
                          ArgumentsForSite(Login, FileName, Store))) {
        QFile::remove(FileName);
        throw EError("Програмата не може да бъде стартирана за обекта. Опитайте отново.");
    }
    return FileName;
}

// Finds the supplier by the last word of the file's name, or else by what the document says.
static int SupplierOf(const QString& Name, const TOrderFile& Order)
{
    const int ID =
        GetQueryValue("SELECT FIRST 1 ID FROM SUPPLIER WHERE NAME = :NAME", {{"NAME", Name.left(100)}})
            .toInt();
    return ID > 0 || !RecordExistsByKey("SUPPLIER", "ID", Order.SupplierID) ? ID : Order.SupplierID;
}

// The site in whose name to order, when the pharmacy orders for others of the chain.
static std::optional<TOrderSite> SiteOf(const TOrderFile& Order)
{
    if (!GeneralOptions->OrderChainObjectImportEnabled() || ReadOrderSites().empty())
        return {};
    const std::optional<TOrderSite> Named = FindOrderSite(Order.Site);
    return Named ? Named : SelectOrderSite();
}

void ImportOrderFromXML()
{
    const QString FileName = AskOpenFile("Изберете XML-файл с данни за заявка", TAppOptions::OrdersFolder(),
                                         {"XML-файл с данни за заявка (*.xml)"});
    if (FileName.isEmpty())
        return;
    if (!QFile::exists(FileName))
        throw EError(Format("Файлът %s не е намерен!", {FileName}));
    static const QRegularExpression SecondOfItsMinute(R"( \(\d+\)$)");
    const QStringList Words =
        QFileInfo(FileName).completeBaseName().remove(SecondOfItsMinute).split('_', Qt::SkipEmptyParts);
    if (Words.isEmpty())
        throw EError("Невалидно име на XML-файл!");
    const TOrderFile Order = ReadDocumentOrder(FileName);
    TWSOrderSettings Settings;
    Settings.LoadForSupplier(SupplierOf(Words.last(), Order));
    if (Settings.SupplierID() < 1)
        throw EError(Format("Не са открити данни за доставчик \"%s\"", {Words.last()}));
    if (!Settings.IsActiveForOrders())
        throw EError("За избраният доставчик няма указани настройки за заявки през интернет!");

    const std::optional<TOrderSite> Site = SiteOf(Order);
    if (!Order.Unreadable.isEmpty())
        ShowLines("Грешки при импортирането на стоките", Order.Unreadable, 0.5);
    OrderFromService(Settings.SupplierID(), Order.Lines, Order.Store.value_or(dkFreeSale),
                     [Site](TWSOrderSettings& Login) {
                         if (Site)
                             LogInAsSite(*Site, Login);
                     });
}
