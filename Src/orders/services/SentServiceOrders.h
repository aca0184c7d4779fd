#pragma once

#include "Src/orders/internet/OrderChannel.h"

// Orders that went to ordering services, as the database keeps them.

// Stores the shown order before it is sent. An order that was tried before keeps its row, and the supplier
// knows it by the same number.
void StoreServiceOrder(TInternetOrder& Order, int SiteID = 0); // SiteID: of the chain; 0 for this pharmacy

struct TSentLine {
    int ArticleID = 0;
    QString Code;
    int Quantity = 0;
    Currency Price;
};
std::vector<TSentLine> ReadServiceOrder(int OrderID);

// The last order of the past days whose answer was lost; 0 when there is none.
int FindUnconfirmed(int SupplierID);

void DropRefused(int OrderID); // the order stays in its window only, and is stored again when it goes again

void KeepSupplierNumber(int OrderID, const QString& Number);

// What other orders of the day have asked for, from any supplier with an ordering service.
std::vector<TEarlierLine> ReadServiceOrdersOfToday(const TInternetOrder& Order, int SiteID = 0);

struct TDeliveryNote;
// Notes a delivery note with the order that it delivers, in whole or in part. False when there is no such
// order, or the invoice is noted already.
bool AttachDeliveryNote(int SupplierID, const TDeliveryNote& Note);
QStringList ReadDeliveryLines(int OrderID); // empty when there are none

QString SupplierOrdersFolder(int SupplierID); // the folder is made when it is missing

// The supplier's codes of goods that he has refused lately and has again, as his catalogue tells.
QStringList ReadDeliveredRefusals(int SupplierID);
