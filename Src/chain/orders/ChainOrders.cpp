#include "Src/chain/orders/ChainOrders.h"

#include "Src/chain/orders/ChainOrdersForm.h"
#include "Src/chain/orders/PharmacyOrderForm.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/deliveries/document/Delivery.h"
#include "Src/deliveries/receipt/GoodsReceipt.h"
#include "Src/reports/NamedReports.h"
#include "Src/stock/issues/PharmacyOrderIssue.h"
#include "Src/stock/Stock.h"
#include "Src/WS/chain/service/PharmacyOrders.h"

namespace {

using enum TFieldType;
using enum EOrderState;

// One query for all orders of the list.
void AddDeliveryNumbers(TMemTable& Orders)
{
    int First = INT_MAX, Last = 0;
    for (int Row = 0; Row < Orders.KnownRows(); ++Row)
        if (const int ID = Orders.Value(Row, "DEST_DOC_ID").toInt(); ID > 0) {
            First = std::min(First, ID);
            Last = std::max(Last, ID);
        }
    QHash<int, QVariant> Numbers;
    const auto Deliveries =
        OpenQuery("SELECT ID, DOCUMENT_NO FROM DELIVERY WHERE ID BETWEEN :FIRST AND :LAST",
                  {{"FIRST", First}, {"LAST", Last}});
    for (TDataSet& Row = *Deliveries; !Row.IsEof(); Row.Next())
        Numbers.insert(Row["ID"].AsInteger(), Row["DOCUMENT_NO"].Value());
    for (int Row = 0; Row < Orders.KnownRows(); ++Row) {
        const QVariant Number = Numbers.value(Orders.Value(Row, "DEST_DOC_ID").toInt());
        if (Number.isNull())
            continue;
        Orders.MoveTo(Row);
        Orders.Edit();
        Orders.SetValue(Orders.FieldIndex("DELIVERY_NO"), Number);
        Orders.Post();
    }
}

void ShowDeliveryOfOrder(TDataSet& Order)
{
    if (Order["DELIVERY_NO"].IsNull())
        throw EError("Документът за доставка е бил изтрит!");
    TDelivery Delivery(TDeliveryKind(Order["DEL_TYPE_ID"].AsInteger() - 1));
    Delivery.LoadByDocumentNo(Order["DELIVERY_NO"].AsInteger());
    PrintNamedDocument(DeliveryReportName(), Delivery);
}

void ServePharmacyOrder(TDataSet& Row)
{
    const TCentralStorePharmacyOrder Order = GetPharmacyOrderDetails(Row["ORDER_ID"].AsInteger());
    TPharmacyOrderForm Form(Order);
    if (Form.ShowModal() != mrOk)
        return;
    TPharmacyOrderInvCorInfo Issue{.OrderID = Order.OrderID,
                                   .DelTypeID = Order.DelTypeID,
                                   .StorePharmID = Order.StorePharmID,
                                   .ClientPharmID = Order.ClientPharmID,
                                   .Items = Form.Granted()};
    OpenPharmacyOrderIssueDocument(Issue);
}

} // namespace

TForm* NewCentralStoreOrdersForm()
{
    return new TChainOrdersForm({
        .Name = "CentralStoreOrdersForm",
        .Caption = "Заявки към Централен склад",
        .Element = "central_store_order",
        .Ask = GetCentralOrdersReport,
        .Columns = {{{"ORDER_ID", "Номер", 8, Count("0 заявки|1 заявка")}, Integer},
                    {{"ORDER_DATE", "Дата на създаване", 16, "dd.mm.yyyy hh:nn"}, DateTime},
                    {{"ORDER_STATUS", "Статус", 16}, String},
                    {{"PROCESSING_DATE", "Дата на обработка", 16, "dd.mm.yyyy hh:nn"}, DateTime, Handled},
                    {{"STORE_USER_NAME", "Обработил", 20}, String},
                    {{"TOTAL_AMOUNT", "Сума", 10, "0.00", Sum()}, TFieldType::Currency, Served},
                    {{"DELIVERY_NO", "Номер на доставка", 10}, Integer, Never},
                    {{"OPERATOR_REMARK", "Забележка", 30}, String},
                    {{"DEL_TYPE_ID", "", 0, Hidden(), Optional(false)}, Integer},
                    {{"DEST_DOC_ID", "", 0, Hidden(), Optional(false)}, Integer, Served}},
        .Complete = AddDeliveryNumbers,
        .MayOpen = [](TDataSet& Order) { return Order["DEST_DOC_ID"].AsInteger() > 0; },
        .Open = ShowDeliveryOfOrder,
    });
}

TForm* NewPharmacyOrdersForm()
{
    return new TChainOrdersForm({
        .Name = "PharmacyOrdersForm",
        .Caption = "Заявки от аптеки",
        .Element = "pharmacy_order",
        .Ask = GetPharmacyOrdersReport,
        .Columns = {{{"ORDER_ID", "Номер", 8, Count("0 заявки|1 заявка")}, Integer},
                    {{"ORDER_DATE", "Дата на приемане", 16, "dd.mm.yyyy hh:nn"}, DateTime},
                    {{"ORDER_STATUS", "Статус", 16}, String},
                    {{"PROCESSING_DATE", "Дата на обработка", 16, "dd.mm.yyyy hh:nn"}, DateTime, Handled},
                    {{"CLIENT_PHARM_NAME", "Аптека", 24}, String},
                    {{"CLIENT_USER_NAME", "Изготвил", 20}, String},
                    {{"TOTAL_AMOUNT", "Сума", 10, "0.00", Sum()}, TFieldType::Currency, Handled},
                    {{"CLIENT_REMARK", "Забележка", 30}, String}},
        .Open = ServePharmacyOrder,
    });
}
