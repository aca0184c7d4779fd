#include "Src/WS/chain/service/PartnerOrders.h"

#include "Library/exchange/XMLNodes.h"
#include "Src/core/users/Session.h"

namespace {

TChainService Partners(const QString& WaitText, const QString& Failure = "Грешка при извличането на данни")
{
    return TChainService(TChainService::EAccount::Loyalty, WaitText, Failure);
}

} // namespace

TPartnerOrder GetPartnerOrder(int OrderID)
{
    const TChainReply Reply = Partners("Извличане на данни за заявка...")
                                  .Get(PharmacyPath({"partnerOrder"}, {QString::number(OrderID)}));
    const TChainValues Values{Reply.Root()};
    TPartnerOrder Order{.OrderID = Values.Integer("order_id"),
                        .OrderDate = Values.Local("order_date"),
                        .PartnerID = Values.Integer("partner_id"),
                        .PartnerName = Values.Text("partner_name"),
                        .PartnerPin = Values.Text("partner_pin"),
                        .PartnerTypeID = Values.Integer("partner_type_id"),
                        .OrderStatus = Values.Integer("order_status"),
                        .OrderStatusName = Values.Text("order_status_name"),
                        .PartnerCustomer = {},
                        .TotalAmount = Values.Amount("total_amount"),
                        .PharmID = Values.Integer("pharm_id"),
                        .SaleID = Values.Integer("sale_id"),
                        .Remark = Values.Text("remark"),
                        .Modified = Values.Flag("modified"),
                        .Items = {}};
    if (const TXMLNode* Node = XMLFindChildNode("partner_customer", &Values.Node)) {
        const TChainValues Customer{*Node};
        Order.PartnerCustomer = {Customer.Integer("id"), Customer.Text("name"),  Customer.Text("pid"),
                                 Customer.Text("tel"),   Customer.Text("email"), Customer.Text("address")};
    }
    if (const TXMLNode* Items = XMLFindChildNode("items", &Values.Node))
        for (const TXMLNode& Node : Items->ChildNodes())
            if (const TChainValues Item{Node}; Node.Kind() == TXMLNode::EKind::Element)
                Order.Items.append({Item.Integer("id"), Item.Integer("article_id"),
                                    Item.Integer("pack_quantity"), Item.Amount("unit_sale_price"),
                                    Item.Text("dosage_info"), Item.Text("article_name")});
    return Order;
}

TChainReply GetPartnerOrders(const QDateTime& From, const QDateTime& To, int No)
{
    return Partners("Извличане на данни за заявки...")
        .Get(PharmacyPath({"partnerOrders", ChainPathTime(From), ChainPathTime(To)}, {QString::number(No)}));
}

void RegisterPartnerOrderSale(int SaleID, int OrderID, EPartnerOrderResult Result)
{
    Partners("Регистриране на продажба...", "Грешка при регистриране на продажба")
        .Get(PharmacyPath({"registerPartnerOrderSale"},
                          {QString::number(OrderID), QString::number(SaleID), QString::number(int(Result)),
                           QString::number(GetCurrentUserID())}))
        .Root();
}
