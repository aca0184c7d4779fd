#pragma once

#include "Src/orders/internet/OrderChannel.h"

struct TOrderingPharmacy;

// An order as it goes to the distributor and stays in the folder of orders: a text whose lines are records of
// a number and fields between tabs. The name tells the day, the store and the time, and a proforma.

// One that no order has yet: for two in the same second, the next free one.
QString NewOrderFileName(TDeliveryKind Store, bool IsProforma = false);

// The shown order.
QStringList OrderRecords(const TInternetOrder& Order, const TOrderingPharmacy& Pharmacy);

QString OrderFilePath(const QString& Name); // in the folder of orders, which is made where it is missing
void WriteOrdersText(const QString& Name, const QStringList& Lines);

struct TFiledLine {
    QString Code, NZOKCode, Name;
    int Ordered = 0;
};
std::vector<TFiledLine> ReadOrderFile(const QString& Name); // raises for a line that can't be read

// What today's orders for the store have asked for, a line for each code.
std::vector<TEarlierLine> ReadOrderedToday(TDeliveryKind Store, const QString& ExceptFile = {});

// What the names of order files say.
bool IsProformaFile(const QString& Name);
TDeliveryKind StoreOfOrderFile(const QString& Name);

// The distributor writes refusals in the alphabet of cash registers; what comes in Windows-1251 stays.
QString DecodeRefusals(const QByteArray& Bytes);
QString ReadRefusals(const QString& OrderName); // empty without any

// Another program that had an order sent from its file "O_..." finds the refusals beside it, as "R_...", in
// the distributor's own alphabet.
void WriteRefusalsBeside(const QString& OrderPath, const QString& RefusalsPath);

// What belongs to an order lies beside it: "_OTKAZI.TXT", "_PROFORMA.TXT", "_STATUS.TXT".
QString CompanionOf(const QString& OrderName, const QString& Ending);
