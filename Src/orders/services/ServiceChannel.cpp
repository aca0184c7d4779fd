#include "Src/orders/services/ServiceChannel.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/orders/distributor/RouteForm.h"
#include "Src/orders/services/SentServiceOrders.h"
#include "Src/shared-ui/messages/WSOrderResponseForm.h"
#include "Src/WS/gateway/ServiceWait.h"

#include <QTextDocumentFragment>

TServiceChannel::TServiceChannel(int SupplierID) : FDialect(DialectOf(SupplierID))
{
    Settings.LoadForSupplier(SupplierID);
}

std::vector<TTour> TServiceChannel::Tours(const TInternetOrder&)
{
    if (FDialect == EServiceDialect::Plain)
        return {};
    TServiceWait Wait("Получаване на данни за маршрути...");
    TOrderingServiceClient Service(Settings, FDialect);
    Service.OnWaiting = [&] { Wait.Pulse(); };
    try {
        return Service.Tours();
    } catch (const EAbort&) {
        throw;
    } catch (const EError& Error) {
        throw EError("Грешка при получаването на данни за маршрути!\r\n" + Error.Message());
    }
}

TOrderAnswer TServiceChannel::Send(TInternetOrder& Order)
{
    if (!Order.IsProforma) {
        if (!Order.UnderWay.isEmpty() &&
            !Confirm(QString("При предишното изпращане не е получен отговор, и доставчикът може вече да има "
                             "заявката.\r\nИзпратена отново, тя запазва номера си %1 и не се удвоява.\r\n"
                             "Желаете ли да я изпратите?")
                         .arg(Order.UnderWay)))
            throw EAbort();
        StoreServiceOrder(Order);
    }
    TOrderingServiceClient::TReply Reply;
    try {
        TServiceWait Wait(Order.IsProforma ? "Получаване на данни за проформа..." : "Изпращане на заявка...");
        TOrderingServiceClient Service(Settings, FDialect);
        Service.OnWaiting = [&] { Wait.Pulse(); };
        Reply = Service.Send(Order);
    } catch (const ERefused& Error) {
        throw ERefused("Грешка при получаване на данни: \r\n" + Error.Message());
    } catch (const EError& Error) {
        if (Order.IsProforma)
            throw;
        Order.UnderWay = QString::number(Order.StoredID);
        throw ENoAnswer(
            "Грешка при получаване на данни: \r\n" + Error.Message() +
            "\r\n\r\nНе е сигурно дали доставчикът е получил заявката. Тя остава в прозореца и може да "
            "бъде изпратена отново под същия номер.");
    }
    if (Reply.Number.isEmpty() && FDialect == EServiceDialect::Resource)
        throw ERefused("Доставчикът не даде номер на заявката:\r\n" +
                       QTextDocumentFragment::fromHtml(Reply.Page).toPlainText().left(1000));
    TOrderAnswer Answer;
    Answer.Number = Reply.Number;
    Answer.Document = {Reply.Page};
    if (Order.IsProforma)
        return Answer;
    Order.UnderWay.clear();
    try {
        KeepSupplierNumber(Order.StoredID, Reply.Number);
    } catch (const EError& Error) { // he has the order all the same
        Answer.Message =
            QString("Заявката е изпратена, но номерът ѝ %1 не беше записан. ").arg(Reply.Number) +
            Error.Message();
    }
    return Answer;
}

std::vector<TEarlierLine> TServiceChannel::OrderedToday(const TInternetOrder& Order)
{
    return ReadServiceOrdersOfToday(Order);
}

QStringList TServiceChannel::DeliveredRefusals()
{
    return FillStringsFromQuery(R"(SELECT SUPPLIER_ARTICLE_ID FROM SUPPLIER_ARTICLE
                                   WHERE SUPPLIER_ID = :ID AND IS_REJECTION_DELIVERED = 'T')",
                                "SUPPLIER_ARTICLE_ID", {{"ID", Settings.SupplierID()}});
}

bool ChooseServiceDelivery(TInternetOrder& Order, TServiceChannel& Channel)
{
    if (DialectOf(Order.SupplierID) == EServiceDialect::Plain)
        return true;
    TRouteForm Form({.Name = "WSOrderRoutesForm", .Caption = "Маршрути", .ShowsArrivalOnly = true},
                    Channel.Tours(Order));
    if (Form.ShowModal() != mrOk)
        return false;
    const auto Tour = Form.Chosen();
    Order.TourID = Tour ? Tour->ID : "0";
    Order.Delivery = Tour ? Tour->Delivery : Form.Day().startOfDay();
    return true;
}

void ShowServiceAnswer(const TOrderAnswer& Answer)
{
    if (!Answer.Message.isEmpty())
        ShowWarning(Answer.Message);
    TWSOrderResponseForm::ShowResponse(Answer.Document.join('\n'));
}
