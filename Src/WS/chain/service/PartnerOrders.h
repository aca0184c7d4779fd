#pragma once

#include "Src/WS/chain/service/ChainService.h"

// What the chain's partners order for a patient at this pharmacy.

struct TPartnerCustomer {
    int ID = -1;
    QString Name, Pid, Tel, Email, Address;
};

struct TPartnerOrderItem {
    int ID = -1; // the service's ID of the item
    int ArticleID = -1;
    int PackQuantity = 1;
    Currency UnitSalePrice;
    QString DosageInfo, ArticleName;
};

struct TPartnerOrder {
    int OrderID = -1; // -1: the service knows no such order
    QDateTime OrderDate;
    int PartnerID = -1;
    QString PartnerName, PartnerPin;
    int PartnerTypeID = -1;
    int OrderStatus = -1;
    QString OrderStatusName;
    TPartnerCustomer PartnerCustomer;
    Currency TotalAmount;
    int PharmID = -1;
    int SaleID = -1; // of the sale that was made from the order
    QString Remark;
    bool Modified = false;
    QList<TPartnerOrderItem> Items;
};
TPartnerOrder GetPartnerOrder(int OrderID);

// The orders of a period, or one by its number, as "partner_order" elements in "partner_orders".
TChainReply GetPartnerOrders(const QDateTime& From, const QDateTime& To, int No = -1);

// What has become of an order. The numbers are the service's.
enum class EPartnerOrderResult { Unknown, Whole, InPart, Rejected };
void RegisterPartnerOrderSale(int SaleID, int OrderID, EPartnerOrderResult Result);
