#include "Platform/values/Errors.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/Messages.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/windows/DateDialogs.h"
#include "Src/core/windows/MainWindow.h"
#include "Src/orders/chain/OrderForSite.h"
#include "Src/orders/distributor/AnswerForm.h"
#include "Src/orders/distributor/DistributorTalk.h"
#include "Src/orders/internet/DistributorOrder.h"
#include "Src/orders/internet/ServiceOrder.h"
#include "Src/orders/Orders.h"
#include "Src/orders/sent/InternetOrdersForm.h"
#include "Src/orders/sent/OrderedShareForm.h"
#include "Src/orders/sent/SentOrdersForm.h"
#include "Src/orders/services/OrderStatusForm.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/messages/WebViewer.h"

#include <QUrl>

static void OpenInternetOrder(const TInternetOrderChoice& Choice)
{
    if (Choice.SupplierID == 0)
        OpenDistributorOrder(Choice.ChecksRefusals);
    else if (Choice.SupplierID == GetDistributorSupplierID())
        OpenCataloguedOrder(Choice.ChecksRefusals);
    else
        OpenServiceOrder(Choice.SupplierID);
}

void StartInternetOrders()
{
    TAutomaticOrdersSelectForm Form;
    if (Form.ShowModal() != mrOk)
        return;
    const TInternetOrderChoice Choice = Form.Choice();
    switch (Choice.What) {
    case ioOrder:
        return OpenInternetOrder(Choice);
    case ioSentOrders:
        return MainWindow->ShowMDIChild(Choice.SupplierID > 0 ? new TWSOrderStatusForm(Choice.SupplierID)
                                                              : NewSentOrdersForm());
    case ioRebate:
        return CheckDueRebate();
    case ioShare:
        return ShowOrderedShare();
    case ioImportFile:
        return ImportOrderFromXML();
    }
}

TForm* NewSentOrdersForm()
{
    return new TAutoOrdersDenialsForm;
}

TForm* NewServiceOrdersForm()
{
    return new TWSOrderStatusForm;
}

void ShowOrderedShare()
{
    TAutoOrderReportForm().ShowModal();
}

void CheckDueRebate()
{
    QDate From, To;
    GetMonthToDatePeriod(From, To);
    if (!SelectDatePeriod(From, To, "Проверка на рабат"))
        return;
    TDistributorServer::TDueRebate Rebate;
    try {
        TDistributorTalk Talk("Проверка на рабат...");
        Talk.Server.Login();
        Talk.Server.OnStep("Моля, изчакайте извличането на данните...");
        Rebate = Talk.Server.Rebate(From, To);
    } catch (const EAbort&) {
        throw;
    } catch (const EAccessDenied&) {
        throw;
    } catch (const EError& Error) {
        throw EError("Грешка при осъществяването на проверката за дължим рабат!\r\n" + Error.Message());
    }
    if (Rebate.IsAllowed)
        ShowRabatCheckResults(From, To, Rebate.Own, Rebate.Group);
    else
        ShowWarning("Правата Ви за натурален рабат са временно ограничени.\r\n"
                    "За информация се обадете на Вашия аптечен консултант.");
}

// The address of the pharmacy's page on the server of the maker's news.
static QString BuildOnlineClaimsURL()
{
    const QString Identity = GeneralOptions->ClaimsIdentification();
    const QUrl News(GetWhatsNewBaseURL());
    const QByteArray Security = GeneralOptions->ClaimsSecurity().Reveal().toUtf8().toBase64();
    return QString("%1://%2/tvn-claims/claims/invoices%3%4&sec=%5")
        .arg(News.scheme(), News.authority(), Identity.startsWith('?') ? "" : "?", Identity,
             QString::fromLatin1(QUrl::toPercentEncoding(Security)));
}

void OpenOnlineClaims()
{
    if (GeneralOptions->ClaimsIdentification().isEmpty()) {
        ShowWarning("За онлайн рекламации е нужна идентификация на аптеката.\r\n"
                    "Въведете я в общите настройки.");
        return;
    }
    TWebViewer Viewer;
    Viewer.Title = "Рекламация";
    Viewer.Wait = false;
    Viewer.ShowWebContent(BuildOnlineClaimsURL());
}
