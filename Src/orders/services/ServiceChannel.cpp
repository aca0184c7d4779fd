#include "Src/orders/services/ServiceChannel.h"

#include "Src/core/AskOnce.h"
#include "Src/core/Messages.h"
#include "Src/orders/distributor/DistributorFile.h"
#include "Src/orders/distributor/RouteForm.h"
#include "Src/orders/services/SentServiceOrders.h"
#include "Src/shared-ui/messages/WSOrderResponseForm.h"
#include "Src/WS/gateway/ServiceWait.h"

#include <QTextDocumentFragment>

TServiceChannel::TServiceChannel(int SupplierID, TServiceLogin LogIn)
    : FSupplierID(SupplierID), FLogIn(std::move(LogIn)), FDialect(DialectOf(SupplierID))
{
    FSettings.LoadForSupplier(SupplierID);
    if (FLogIn)
        FLogIn(FSettings);
}

// Reads the login for the supplier. A site without one orders as this pharmacy, which the user has been told.
void TServiceChannel::ReadSettings()
{
    const bool IsForSite = FSettings.SiteID() > 0;
    FSettings.LoadForSupplier(FSupplierID);
    if (IsForSite)
        FLogIn(FSettings);
}

std::vector<TTour> TServiceChannel::Tours(const TInternetOrder&)
{
    if (FDialect == EServiceDialect::Plain)
        return {};
    ReadSettings();
    TServiceWait Wait("Получаване на данни за маршрути...");
    TOrderingServiceClient Service(FSettings, FDialect);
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
    ReadSettings();
    if (Order.IsProforma)
        return Ask(Order);
    if (!Order.UnderWay.isEmpty())
        return SendAgain(Order);
    StoreServiceOrder(Order, FSettings.SiteID());
    return Place(Order, Order);
}

TOrderAnswer TServiceChannel::Ask(const TInternetOrder& Order) const
{
    TServiceWait Wait(Order.IsProforma ? "Получаване на данни за проформа..." : "Изпращане на заявка...");
    TOrderingServiceClient Service(FSettings, FDialect);
    Service.OnWaiting = [&] { Wait.Pulse(); };
    try {
        const TOrderingServiceClient::TReply Reply = Service.Send(Order);
        if (Reply.Number.isEmpty() && FDialect == EServiceDialect::Resource)
            throw ERefused("Доставчикът не даде номер на заявката:\r\n" +
                           QTextDocumentFragment::fromHtml(Reply.Page).toPlainText().left(1000));
        TOrderAnswer Answer;
        Answer.Number = Reply.Number;
        Answer.Document = {Reply.Page};
        return Answer;
    } catch (const EError& Error) {
        const QString Text = "Грешка при получаване на данни: \r\n" + Error.Message();
        if (Error.MayBeDone())
            throw ENoAnswer(Text);
        throw ERefused(Text);
    }
}

// Sends a stored order. If the program dies meanwhile, the order is found as one that is under way.
TOrderAnswer TServiceChannel::Place(const TInternetOrder& Sent, TInternetOrder& Order) const
{
    const bool IsFirst = Order.UnderWay.isEmpty();
    TOrderAnswer Answer;
    try {
        Answer = IsFirst ? AskOnce([&] { Order.NoteUnderWay(QString::number(Sent.StoredID)); },
                                   [&] { return Ask(Sent); }, [&] { Order.ForgetUnderWay(); })
                         : Ask(Sent);
    } catch (const EError& Error) {
        if (IsFirst && !Error.MayBeDone()) {
            DropRefused(Sent.StoredID);
            throw;
        }
        throw ENoAnswer(
            Error.Message() +
            "\r\n\r\nНе е сигурно дали доставчикът е получил заявката. Тя остава в прозореца и може "
            "да бъде изпратена отново под същия номер.");
    }
    Order.UnderWay.clear();
    try {
        KeepSupplierNumber(Sent.StoredID, Answer.Number);
    } catch (const EError& Error) { // the supplier has the order all the same
        Answer.Message =
            QString("Заявката е изпратена, но номерът ѝ %1 не беше записан. ").arg(Answer.Number) +
            Error.Message();
    }
    return Answer;
}

// Sends again an order that got no answer, as it went first, since the supplier counts its number once. What
// was added since stays.
TOrderAnswer TServiceChannel::SendAgain(TInternetOrder& Order) const
{
    if (!Confirm(
            QString(
                "При предишното изпращане не е получен отговор, и доставчикът може вече да има "
                "заявката.\r\nТя ще бъде изпратена отново, както беше тогава, под същия номер %1, и не се "
                "удвоява.\r\nЖелаете ли да я изпратите?")
                .arg(Order.UnderWay)))
        throw EAbort();
    TInternetOrder First;
    First.Params = Order.Params;
    First.SupplierID = Order.SupplierID;
    First.DueRebate = Order.DueRebate;
    First.SpecialFormNo = Order.SpecialFormNo;
    First.Delivery = Order.Delivery;
    First.TourID = Order.TourID;
    First.StoredID = Order.UnderWay.toInt();
    for (const TSentLine& Line : ReadServiceOrder(First.StoredID)) {
        TOrderLine& Sent = First.Lines().Add();
        Sent.Offer.Code = Line.Code;
        Sent.Ordered = Line.Quantity;
    }
    const TOrderAnswer Answer = Place(First, Order);
    for (const TOrderLine& Line : First.Lines())
        Order.Lines().TakeOff(Line.Offer.Code, Line.Ordered);
    if (Order.Lines().Count() == 0)
        return Answer;
    Order.StoredID = 0;
    Order.ForgetUnderWay();
    throw ERefused("Доставчикът има заявката от предишното изпращане под номер " + Answer.Number +
                   ".\r\nВ прозореца остава само онова, което е добавено след това. "
                   "Изпратете го отново, ако е нужно.");
}

std::vector<TEarlierLine> TServiceChannel::OrderedToday(const TInternetOrder& Order)
{
    std::vector<TEarlierLine> Ordered = ReadServiceOrdersOfToday(Order, FSettings.SiteID());
    // The distributor's own server takes orders, too.
    if (FDialect == EServiceDialect::Distributor && FSettings.SiteID() == 0)
        std::ranges::copy(ReadOrderedToday(Order.Params.Store, {}), std::back_inserter(Ordered));
    return Ordered;
}

QStringList TServiceChannel::DeliveredRefusals()
{
    return ReadDeliveredRefusals(FSupplierID);
}

bool ChooseServiceDelivery(TInternetOrder& Order, TServiceChannel& Channel)
{
    if (DialectOf(Order.SupplierID) == EServiceDialect::Plain)
        return true;
    TRouteForm Form(
        {.Name = "WSOrderRoutesForm",
         .Caption = "Маршрути",
         .ShowsArrivalOnly = true,
         .HidesClosed = true,
         .TooEarly = "Не е позволено създаването на заявки с дата по-стара от днешната!",
         .Missed = "Пропусната е послената възможна дата и час за подаване на поръчка с този маршрут - "},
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
