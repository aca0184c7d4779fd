#pragma once

#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/orders/lines/Wanted.h"

// What any file with an order holds. Reading a damaged file raises before anything is changed. Lines that
// can't be ordered are told in Unreadable, a sentence each.
struct TOrderFile {
    std::optional<TDeliveryKind> Store = dkFreeSale; // nothing when the file doesn't tell
    int SupplierID = 0;                              // 0 when the file names none
    QString SupplierName = {};
    QString Site = {}; // the site in whose name it was written; empty for our own
    std::vector<TWanted> Lines = {};
    QStringList Unreadable = {};
};

// Files "fdo", and "ndo" for the fund: our articles, packed, for another workstation.
void WritePackedOrder(const QString& FileName, const TOrderFile& Order);
TOrderFile ReadPackedOrder(const QString& FileName);

// Files "ordf" and "ordn": the distributor's codes. "ordxf" and "ordxn" also tell in which of several orders
// a line stands. Other programs write such files, too, with the fund's codes instead.
void WriteDataPacket(const QString& FileName, const TOrderFile& Order, bool WithOrders);
TOrderFile ReadDataPacket(const QString& FileName);

// Files "wsordf" and "wsordn": an order to one supplier, in his codes or in our articles. ReadServiceOrder
// also reads "fdox" and "ndox", which a site of the chain writes for its office.
void WriteServiceOrder(const QString& FileName, const TOrderFile& Order);
TOrderFile ReadServiceOrder(const QString& FileName);

// Files "ORDER_....XML", as suppliers get them and sites of the chain send them to the office.
TOrderFile ReadDocumentOrder(const QString& FileName);

TOrderFile ReadAnyOrder(const QString& FileName); // any of these kinds, by what is in the file
