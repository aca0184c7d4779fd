#pragma once

#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/orders/lines/Wanted.h"

// What any file with an order holds. Reading raises where the file is damaged, before anything is changed;
// what single lines lack stands in Unreadable, a sentence each.
struct TOrderFile {
    std::optional<TDeliveryKind> Store = dkFreeSale; // nothing: the file doesn't tell
    int SupplierID = 0;                              // 0: the file names none
    QString SupplierName = {};
    QString Site = {}; // in whose name it was written; empty: our own
    std::vector<TWanted> Lines = {};
    QStringList Unreadable = {};
};

// "fdo", for the fund "ndo": our articles, packed, for another workstation.
void WritePackedOrder(const QString& FileName, const TOrderFile& Order);
TOrderFile ReadPackedOrder(const QString& FileName);

// "ordf" and "ordn": the distributor's codes; "ordxf" and "ordxn" also tell which of several orders has a
// line. Other programs write them, too, and name the fund's codes instead.
void WriteDataPacket(const QString& FileName, const TOrderFile& Order, bool WithOrders);
TOrderFile ReadDataPacket(const QString& FileName);

// "wsordf" and "wsordn": an order to one supplier, by his codes or by our articles. "fdox" and "ndox", from a
// site of the chain to its office, are read by the same.
void WriteServiceOrder(const QString& FileName, const TOrderFile& Order);
TOrderFile ReadServiceOrder(const QString& FileName);

// "ORDER_....XML" as suppliers get it, and sites of the chain send it to the office.
TOrderFile ReadDocumentOrder(const QString& FileName);

TOrderFile ReadAnyOrder(const QString& FileName); // of the three kinds above, by what is in it
