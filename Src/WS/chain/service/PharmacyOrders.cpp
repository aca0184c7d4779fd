#include "Src/WS/chain/service/PharmacyOrders.h"

namespace {

TChainService Store(const QString& WaitText, const QString& Failure = "Грешка при извличането на данни")
{
    return TChainService(TChainService::EAccount::Store, WaitText, Failure);
}

TChainReply GetReport(const QString& Name, const QDateTime& From, const QDateTime& To, int No)
{
    return Store("Извличане на данни за заявки...")
        .Get({"pharmacyOrder", Name, ChainPathTime(From), ChainPathTime(To), QString::number(No)});
}

TXMLDocument OrderDocument(const TWSPharmacyOrder& Order)
{
    TXMLDocument Document("pharmacy_order");
    SetValues(*Document.Root(), {{"remark", Order.Remark},
                                 {"user_id", Order.UserID},
                                 {"user_name", Order.UserName},
                                 {"del_type_id", Order.DelTypeID}});
    TXMLNode* Items = Document.Root()->AddChild("items");
    for (const auto& Item : Order.Items)
        SetValues(*Items->AddChild("pharmacy_order_item"),
                  {{"article_id", Item.ArticleID}, {"quantity", Item.Quantity}});
    return Document;
}

TXMLDocument TransferDocument(const TCentralTransferInfo& Transfer)
{
    TXMLDocument Document("transfer_info");
    SetValues(*Document.Root(), {{"remark", Transfer.Remark},
                                 {"order_id", Transfer.OrderID},
                                 {"src_pharm_id", Transfer.SrcPharmID},
                                 {"dest_pharm_id", Transfer.DestPharmID},
                                 {"del_type_id", Transfer.DelTypeID},
                                 {"store_user_id", Transfer.StoreUserID},
                                 {"store_user_name", Transfer.StoreUserName}});
    TXMLNode* Items = Document.Root()->AddChild("items");
    for (const auto& Article : Transfer.Articles) {
        TXMLNode* Sent = Items->AddChild("transfer_article_info");
        SetValues(*Sent, {{"article_id", Article.ArticleID},
                          {"total_quantity", Article.TotalQuantity},
                          {"atomic_factor", Article.AtomicFactor}});
        TXMLNode* Lots = Sent->AddChild("items");
        for (const auto& Lot : Article.Lots)
            SetValues(*Lots->AddChild("transfer_article_delivery_info"),
                      {{"delivery_item_id", Lot.DeliveryItemID}, {"quantity", Lot.Quantity}});
    }
    return Document;
}

} // namespace

TSentPharmacyOrder SendPharmacyOrder(const TWSPharmacyOrder& Order, int StorePharmID)
{
    const TChainReply Reply =
        Store("Изпращане на заявка...", "Грешка при изпращане на заявката")
            .Post({"pharmacyOrder", "order", QString::number(StorePharmID)}, OrderDocument(Order));
    const TChainValues Values{Reply.Root()};
    return {Values.Integer("order_id"), Values.Amount("total_amount")};
}

TCentralStorePharmacyOrder GetPharmacyOrderDetails(int OrderID)
{
    const TChainReply Reply = Store("Извличане на данни за заявка...")
                                  .Get({"pharmacyOrder", "pharmacyOrderDetails", QString::number(OrderID)});
    const TChainValues Values{Reply.Root()};
    TCentralStorePharmacyOrder Order;
    Order.Remark = Values.Text("remark");
    Order.DelTypeID = Values.Integer("del_type_id");
    Order.UserID = Values.Integer("user_id");
    Order.UserName = Values.Text("user_name");
    Order.OrderID = Values.Integer("order_id");
    Order.OrderDate = Values.Written("order_date");
    Order.OrderStatusID = Values.Integer("order_status_id");
    Order.OrderStatus = Values.Text("order_status");
    Order.ClientPharmID = Values.Integer("client_pharm_id");
    Order.ClientPharmName = Values.Text("client_pharm_name");
    Order.ProcessingDate = Values.Written("processing_date");
    Order.TotalAmount = Values.Amount("total_amount");
    Order.StorePharmID = Values.Integer("store_pharm_id");
    Order.StorePharmName = Values.Text("store_pharm_name");
    for (const TChainValues& Item : Reply.List("items", "pharmacy_order_item"))
        Order.Items.append({Item.Integer("article_id"), Item.Integer("quantity")});
    return Order;
}

TChainReply GetPharmacyOrdersReport(const QDateTime& From, const QDateTime& To, int No)
{
    return GetReport("pharmacyOrdersReport", From, To, No);
}

TChainReply GetCentralOrdersReport(const QDateTime& From, const QDateTime& To, int No)
{
    return GetReport("centralOrdersReport", From, To, No);
}

TCentralTransferReply ProcessCentralTransfer(ETransferAction Action, const TCentralTransferInfo& Transfer)
{
    const auto MessagesOf = [](const TChainReply& Reply) {
        return Reply.HasRoot() ? TChainValues{Reply.Root()}.Text("messages").split('\n', Qt::SkipEmptyParts)
                               : QStringList();
    };
    std::optional<TChainReply> Reply;
    try {
        Reply.emplace(Store("Обработка на заявката...", "Грешка при обработката на заявката")
                          .Post({"pharmacyOrder", "processOrder", QString::number(int(Action))},
                                TransferDocument(Transfer)));
    } catch (const EChainRefusal& Refusal) {
        if (const QStringList Messages = MessagesOf(TChainReply(Refusal.Answer)); !Messages.isEmpty())
            return {.Messages = Messages};
        throw;
    }
    const TChainValues Values{Reply->Root()};
    return {true,
            Values.Integer("transfer_id"),
            Values.Integer("src_doc_id"),
            Values.Integer("dest_doc_id"),
            Values.Integer("src_document_no"),
            Values.Integer("dest_document_no"),
            Values.Amount("total_amount"),
            MessagesOf(*Reply)};
}

TChainReply GetCentralAvailableArticles(int StorePharmID)
{
    return Store("Извличане на данни за наличности...")
        .Get({"availableArticles", QString::number(StorePharmID)});
}
