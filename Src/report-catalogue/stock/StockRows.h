#pragma once

#include "Platform/data/DataSet.h"
#include "Src/report-catalogue/stock/StockSnapshot.h"

#include <memory>

struct TStockChoice {
    TStockSnapshot::TChoice Lots;
    int ShelfID = -1;   // -1: any shelf
    int PacksUnder = 0; // 0: however many there are
    QString OrderBy;
};

// The lots in stock at the end of a day, with the prices of that day; an invalid day means now.
std::unique_ptr<TDataSet> StockByLots(TTransaction& Transaction, QDate Day, const TStockChoice& Choice);

// What is now in stock of each article in each store. The shelf is the article's in that store.
std::unique_ptr<TDataSet> StockByArticles(TTransaction& Transaction, const TStockChoice& Choice);
