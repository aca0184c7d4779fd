#pragma once

#include "Src/orders/internet/OrderChannel.h"

struct TOrderingPharmacy;

// An order as it goes to the distributor and stays in the folder of orders:
// a text whose lines are records of a number and fields between tabs. The
// name tells the day, the store and the time, and whether it is a proforma.

// A name that no order has yet: two orders of the same second get different ones.
QString NewOrderFileName(TDeliveryKind Store, bool IsProforma = false);

// The records of the shown order.
QStringList OrderRecords(const TInternetOrder& Order, const TOrderingPharmacy& Pharmacy);

QString OrderFilePath(const QString& Name); // in the folder of orders, which it makes
void WriteOrdersText(const QString& Name, const QStringList& Lines);

struct TFiledLine {
    QString Code, NZOKCode, Name;
    int Ordered = 0;
};
std::vector<TFiledLine> ReadOrderFile(const QString& Name); // raises when a line can't be read

// What today's orders for the store have asked for, one line for each code.
std::vector<TEarlierLine> ReadOrderedToday(TDeliveryKind Store, const QString& ExceptFile = {});

// These two read the name of an order's file.
bool IsProformaFile(const QString& Name);
TDeliveryKind StoreOfOrderFile(const QString& Name);

// Decodes refusals: the distributor writes them in the alphabet of cash registers, or in Windows-1251.
QString DecodeRefusals(const QByteArray& Bytes);
QString ReadRefusals(const QString& OrderName); // empty when there are none

// Writes the refusals of an order that another program has sent from its file "O_...". It finds them beside
// that file as "R_...", in the distributor's own alphabet.
void WriteRefusalsBeside(const QString& OrderPath, const QString& RefusalsPath);

// The name of a file that belongs to an order and lies beside
// it, such as "_OTKAZI.TXT", "_PROFORMA.TXT" or "_STATUS.TXT".
QString CompanionOf(const QString& OrderName, const QString& Ending);
