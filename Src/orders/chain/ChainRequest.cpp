#include "Src/orders/chain/ChainRequest.h"

#include "Library/texts/Texts.h"
#include "Platform/values/Format.h"
#include "Src/core/Messages.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/Users.h"
#include "Src/orders/lines/SupplierOrder.h"
#include "Src/WS/chain/service/PharmacyOrders.h"

namespace {

// Today's orders as the chain's service knows them, by which the user sees whether his has come.
QString TodaysOrders()
try {
    const QDate Today = QDate::currentDate();
    QStringList Lines;
    const TChainReply Report = GetCentralOrdersReport(Today.startOfDay(), Today.endOfDay());
    for (const TChainValues& Order : Report.List("items", "central_store_order"))
        Lines += Format("№ %d от %s, %s",
                        {Order.Integer("order_id"), Order.Written("order_date").toString("hh:mm"),
                         Order.Text("order_status")});
    return Lines.isEmpty()
               ? QString("Днес услугата няма заявки от вашата аптека: можете да я изпратите отново.")
               : "Днес от вашата аптека са получени:\r\n" + FirstFew(Lines).join("\r\n") +
                     "\r\n\r\nНе изпращайте заявката отново, ако е сред тях.";
} catch (const EError&) {
    return "Услугата още не отговаря. Попитайте обекта, преди да изпратите заявката отново.";
}

EError MayHaveCome(const QString& Reason)
{
    return EError(Reason + "\r\n\r\nВъзможно е обектът да е получил заявката. " + TodaysOrders());
}

// Sends an order once. Without an answer nobody knows whether it has come, so the failure tells the user to
// look before he sends it again.
TSentPharmacyOrder SendOnce(const TWSPharmacyOrder& Order, int PharmID)
{
    try {
        return SendPharmacyOrder(Order, PharmID);
    } catch (const EAbort&) {
        throw MayHaveCome("Изчакването на отговор е прекъснато.");
    } catch (const EError& Error) {
        if (!Error.MayBeDone())
            throw;
        throw MayHaveCome(Error.Message());
    }
}

} // namespace

bool RequestFromChain(const TOrderLines& Goods, TDeliveryKind Store, int PharmID, const QString& NumberText,
                      const std::function<void()>& OnSent)
{
    TWSPharmacyOrder Order{.DelTypeID = StoreID(Store),
                           .UserID = GetCurrentUserID(),
                           .UserName = GetUserName(GetCurrentUserID())};
    for (const TOrderLine& Line : Goods)
        Order.Items.append({Line.Article.ID, Line.Ordered / Line.Article.MeasuresInPack});
    if (!InputQueryDlg("Въведете забележка", "Забележка :", Order.Remark))
        return false;
    Order.Remark.truncate(2000);
    const QString Number = NumberText + QString::number(SendOnce(Order, PharmID).OrderID);
    try {
        OnSent();
        const int Copy = StoreSupplierOrder(Goods, 0, Store);
        ShowInfo(
            QString(
                "Вашата заявка беше изпратена успешно!\r\nГенерирана е заявка за доставка с номер %1.\r\n")
                .arg(Copy) +
            Number);
    } catch (const EError& Error) {
        ShowWarning(
            "Вашата заявка беше изпратена успешно!\r\n" + Number +
            "\r\n\r\nНе я изпращайте отново. Копието ѝ като заявка за доставка не беше записано:\r\n" +
            Error.Message());
    }
    return true;
}
