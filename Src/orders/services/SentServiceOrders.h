#pragma once

#include "Src/orders/internet/OrderChannel.h"

// Orders that went to ordering services, as the database keeps them.

// Stores the shown order before it is sent. One that was tried already keeps its row, and the supplier knows
// it by the same number.
void StoreServiceOrder(TInternetOrder& Order, int SiteID = 0); // of the chain; 0: for this pharmacy

struct TSentLine {
    int ArticleID = 0;
    QString Code;
    int Quantity = 0;
    Currency Price;
};
std::vector<TSentLine> ReadServiceOrder(int OrderID);

// The last one of these days whose answer was lost. 0: none.
int FindUnconfirmed(int SupplierID);

void DropRefused(int OrderID); // it stays in its window only, and is stored again when it goes again

void KeepSupplierNumber(int OrderID, const QString& Number);

// What other orders of the day, from any such supplier, have asked for.
std::vector<TEarlierLine> ReadServiceOrdersOfToday(const TInternetOrder& Order, int SiteID = 0);

struct TDeliveryNote;
// With the order that it delivers, all of it or a part; false when there is none, or this invoice is there.
bool AttachDeliveryNote(int SupplierID, const TDeliveryNote& Note);
QStringList ReadDeliveryLines(int OrderID); // empty without any

QString SupplierOrdersFolder(int SupplierID); // made where it is missing

// What he refused lately and has again, by his codes, as his catalogue says.
QStringList ReadDeliveredRefusals(int SupplierID);
