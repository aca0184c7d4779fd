#pragma once

#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/orders/lines/Wanted.h"

// What any file with an order holds. Reading raises where the file is damaged, before anything is changed;
// what single lines lack stands in Unreadable, a sentence each.
struct TOrderFile {
    TDeliveryKind Store = dkFreeSale;
    int SupplierID = 0;
    QString Site = {}; // in whose name it was written; empty: our own
    std::vector<TWanted> Lines = {};
    QStringList Unreadable = {};
};

// "Order.fdo", for the fund "Order.ndo": our articles, packed, for another workstation.
void WritePackedOrder(const QString& FileName, const TOrderFile& Order);
TOrderFile ReadPackedOrder(const QString& FileName);
