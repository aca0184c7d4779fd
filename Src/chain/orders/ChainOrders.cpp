#include "Src/chain/orders/ChainOrders.h"

#include "Src/chain/orders/CentralTransferInfoForm.h"
#include "Src/chain/orders/ChainOrderForm.h"
#include "Src/chain/orders/ChainOrdersForm.h"
#include "Src/chain/orders/PartnerOrderSale.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/users/Users.h"
#include "Src/deliveries/document/Delivery.h"
#include "Src/deliveries/receipt/GoodsReceipt.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/reports/NamedReports.h"
#include "Src/sale/Sale.h"
#include "Src/stock/issues/PharmacyOrderIssue.h"
#include "Src/stock/Stock.h"
#include "Src/WS/chain/service/PharmacyOrders.h"

namespace {

using enum TFieldType;
using enum EOrderState;

// Fills the columns of a list of orders that only our own documents know. Sql selects them, and its column
// KEY matches the order's field Key.
void AddOwnDocuments(TMemTable& Orders, const QString& Key, const QString& Sql)
{
    int First = INT_MAX, Last = 0;
    for (const auto& Order : Orders.Rows())
        if (const int ID = Order[Key].toInt(); ID > 0) {
            First = std::min(First, ID);
            Last = std::max(Last, ID);
        }
    const auto Documents = OpenQuery(Sql, {{"FIRST", First}, {"LAST", Last}});
    QHash<int, int> RowsByKey;
    for (TDataSet& Row = *Documents; !Row.IsEof(); Row.Next())
        RowsByKey.insert(Row["KEY"].AsInteger(), Row.Row());
    Orders.ChangeShown([&] {
        const int Found = RowsByKey.value(Orders[Key].AsInteger(), -1);
        if (Found < 0)
            return;
        Orders.Edit();
        for (int Field = 1; Field < int(Documents->FieldDefs().size()); ++Field)
            Orders.SetValue(Orders.FieldIndex(Documents->FieldDefs()[Field].Name),
                            Documents->Value(Found, Field));
    });
}

void AddDeliveryNumbers(TMemTable& Orders)
{
    AddOwnDocuments(
        Orders, "DEST_DOC_ID",
        R"(SELECT ID "KEY", DOCUMENT_NO DELIVERY_NO, DEL_TYPE_ID FROM DELIVERY WHERE ID BETWEEN :FIRST AND :LAST)");
}

void AddSales(TMemTable& Orders)
{
    AddOwnDocuments(
        Orders, "ORDER_ID",
        R"(SELECT P.PARTNER_ORDER_ID "KEY", S.DOCUMENT_NO SALE_DOCUMENT_NO, S.SALE_DATE, T.TOTAL SALE_TOTAL
           FROM PARTNER_SALE P
           INNER JOIN SALE S ON S.ID = P.ID
           LEFT JOIN SP_SALE_TOTAL(S.ID) T ON TRUE
           WHERE P.PARTNER_ORDER_ID BETWEEN :FIRST AND :LAST)");
}

void ShowDeliveryOfOrder(TDataSet& Order)
{
    if (Order["DELIVERY_NO"].IsNull())
        throw EError("Документът за доставка е бил изтрит!");
    TDelivery Delivery(KindOfStore(Order["DEL_TYPE_ID"].AsInteger()));
    Delivery.LoadByDocumentNo(Order["DELIVERY_NO"].AsInteger());
    PrintNamedDocument(DeliveryReportName(), Delivery);
}

// False when the user gave up.
bool RejectPharmacyOrder(const TCentralStorePharmacyOrder& Order)
{
    QString Remark;
    if (!InputQueryDlg("Въведете забележка", "Забележка", Remark))
        return false;
    const int UserID = GetCurrentUserID();
    const TCentralTransferReply Reply =
        ProcessCentralTransfer(ETransferAction::Reject, {.DelTypeID = Order.DelTypeID,
                                                         .SrcPharmID = Order.StorePharmID,
                                                         .DestPharmID = Order.ClientPharmID,
                                                         .OrderID = Order.OrderID,
                                                         .StoreUserID = UserID,
                                                         .StoreUserName = GetUserName(UserID),
                                                         .Remark = Remark.left(2000)});
    if (!Reply.IsDone)
        throw EError(Reply.Messages.join("\r\n"));
    return true;
}

// The goods leave with a protocol, so only users who may write one send or refuse them.
void DemandProtocolRight(int DeliveryTypeID)
{
    const bool IsFund = DeliveryTypeID == StoreID(dkNZOK);
    if (!HasRight(IsFund ? raFund : raSales) || !HasRight(IsFund ? raNewFundProtocols : raNewProtocols))
        throw EError("Нямате право да изписвате стоки с протокол.");
}

void ServePharmacyOrder(TDataSet& Row)
{
    const TCentralStorePharmacyOrder Order = GetPharmacyOrderDetails(Row["ORDER_ID"].AsInteger());
    TChainOrderInfo Info{
        .Name = "PharmacyOrderForm",
        .Caption = Format("Заявка от аптека - %d / %s",
                          {Order.OrderID, Order.OrderDate.toString("dd.MM.yyyy HH:mm")}),
        .Header = {{"Аптека :", Order.ClientPharmName},
                   {"Изготвил :", Order.UserName},
                   {"Забележка :", Order.Remark}},
        .OrderedTitle = "Заявено кол.",
        .ServeCaption = "Към &трансфер",
        .NothingGranted = "Няма избрани позиции, които да бъдат включени в трансфер!",
        .Accept =
            [&] {
                DemandProtocolRight(Order.DelTypeID);
                return true;
            },
        .Reject =
            [&] {
                DemandProtocolRight(Order.DelTypeID);
                return RejectPharmacyOrder(Order);
            },
        .Store = Order.DelTypeID == StoreID(dkNZOK) ? dkNZOK : dkFreeSale,
    };
    if (Order.OrderStatusID > 1)
        Info.WhyClosed = "Заявката е със статус \"" + Order.OrderStatus +
                         "\". \r\nНе може да бъде прехвърлена към трансфер!";
    for (const TWSPharmacyOrder::TItem& Item : Order.Items)
        Info.Items.append({Item.ArticleID, Item.Quantity, GetArticleCyrName(Item.ArticleID)});
    TChainOrderForm Form(Info);
    if (Form.ShowModal() != mrOk)
        return;
    TPharmacyOrderInvCorInfo Issue{.OrderID = Order.OrderID,
                                   .DelTypeID = Order.DelTypeID,
                                   .StorePharmID = Order.StorePharmID,
                                   .ClientPharmID = Order.ClientPharmID};
    for (const TGrantedArticle& Article : Form.Granted())
        if (Article.Quantity > 0)
            Issue.Items.append({Article.ArticleID, Article.Quantity});
    OpenPharmacyOrderIssueDocument(Issue);
}

void SellPartnerOrder(TDataSet& Row)
{
    if (std::unique_ptr<TSaleSource> Order = ServePartnerOrder(Row["ORDER_ID"].AsInteger()))
        OpenDirectSaleEditorFor(std::move(Order));
}

} // namespace

void ConnectChainOrders()
{
    SalesListHooks.SelectPartnerOrder = AskForPartnerOrder;
}

void ShowCentralTransfers()
{
    TCentralTransferInfoForm().ShowModal();
}

TForm* NewPartnerOrdersForm()
{
    return new TChainOrdersForm({
        .Name = "PartnerOrdersForm",
        .Caption = "Заявки от партньори",
        .Element = "partner_order",
        .Container = "partner_orders",
        .StatusAttribute = "order_status_code",
        .Colours = {{}, {ServedOrderColour, Qt::white}, {InfoTipColour}, {RefusedOrderColour, Qt::white}},
        .ReadDate = &TChainValues::Local,
        .Ask = GetPartnerOrders,
        .Columns = {{{"ORDER_ID", "Заявка|Номер", 8, Count("0 заявки|1 заявка")}, Integer},
                    {{"ORDER_DATE", "Заявка|Дата", 16, "dd.mm.yyyy hh:nn"}, DateTime},
                    {{"PARTNER_NAME", "Заявка|Партньор", 20}, String},
                    {{"PATIENT_NAME", "Заявка|Клиент", 20}, String},
                    {{"PATIENT_TEL", "Заявка|Тел.", 12}, String},
                    {{"PATIENT_ADDRESS", "Заявка|Адрес на дост.", 24}, String},
                    {{"ORDER_STATUS", "Заявка|Статус", 18}, String},
                    {{"ORDER_TOTAL", "Заявка|Сума", 9, "0.00", Sum()}, TFieldType::Currency},
                    {{"SALE_DOCUMENT_NO", "Продажба|Номер", 9}, Integer, Never},
                    {{"SALE_DATE", "Продажба|Дата", 16, "dd.mm.yyyy hh:nn"}, DateTime, Never},
                    {{"SALE_TOTAL", "Продажба|Сума", 9, "0.00", Sum()}, TFieldType::Currency, Never}},
        .Complete = AddSales,
        .Open = SellPartnerOrder,
    });
}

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
