#pragma once

#include "Platform/data/DataSet.h"
#include "Src/report-catalogue/ledger/LedgerLots.h"

struct TStockChoice {
    TLotChoice Lots;
    bool OnlyBlocked = false; // lots of a blocked parcel, and those held back
    int ShelfID = -1;         // any
    int PacksUnder = 0;       // no limit
    QString OrderBy;
};

// The lots in stock at the end of a day, with the prices of that day; now, without one. BUY_PRICE is that of
// the invoice, DELTA_PRICE what corrections made of it; the sums count with both.
std::unique_ptr<TDataSet> StockByLots(TTransaction& Transaction, QDate Day, const TStockChoice& Choice);

// The present stock of each article in each store. The shelf is the article's in that store.
std::unique_ptr<TDataSet> StockByArticles(TTransaction& Transaction, const TStockChoice& Choice);
