#include "Src/orders/chain/ChainRequest.h"

#include "Src/core/Messages.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/Users.h"
#include "Src/orders/lines/SupplierOrder.h"
#include "Src/WS/chain/service/PharmacyOrders.h"

namespace {

const char MayHaveCome[] =
    "\r\n\r\nВъзможно е обектът да е получил заявката. Проверете в списъка \"Заявки към централен склад\", преди "
    "да я изпратите отново.";

// Without an answer nobody knows whether the order has come: the user looks before he sends it again.
TSentPharmacyOrder SendOnce(const TWSPharmacyOrder& Order, int PharmID)
{
    try {
        return SendPharmacyOrder(Order, PharmID);
    } catch (const EAbort&) {
        throw EError(QString("Изчакването на отговор е прекъснато.") + MayHaveCome);
    } catch (const EError& Error) {
        if (!Error.MayBeDone())
            throw;
        throw EError(Error.Message() + MayHaveCome);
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
