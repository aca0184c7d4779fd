#pragma once

#include "Platform/data/DataSet.h"
#include "Src/report-catalogue/stock/StockSnapshot.h"

#include <memory>
#include <optional>

struct TTurnoverChoice {
    QDate StartDate, EndDate; // both belong to the period
    TStockSnapshot::TChoice Lots;
    bool WithInternal = false; // what moved within the pharmacy's own firm stands apart

    // A movement counts when it meets any one of these, if there is one.
    std::optional<bool> DeliveryIsTaxed, SaleIsTaxed, SaleHasReceipt;
    bool ReceiptsSpareOtherMoves = false; // movements other than sales pass the choice of receipts

    QString OrderBy;
};

// A row for each article: its stock at the start and at the end, what came in and what
// went out in between, in packs and at cost, and what its sales brought in. The opening
// stock has the buy prices of its day and a delivery those of its invoice; what goes
// out has those of the last day. A correction without packs makes up the difference.
std::unique_ptr<TDataSet> TurnoverRows(TTransaction& Transaction, const TTurnoverChoice& Choice);
