#pragma once

#include "Platform/data/DataSet.h"
#include "Src/report-catalogue/ledger/LedgerLots.h"

struct TTurnoverChoice {
    QDate StartDate, EndDate; // both belong to the period
    TLotChoice Lots = {};

    // Sets apart what came from the pharmacy's own firm and what protocols issued. Else the one is bought,
    // and the others are corrections.
    bool WithInternal = false;

    // Where some of these three are chosen, a movement passes when it meets any one of them.
    std::optional<bool> DeliveryIsTaxed = {}, SaleIsTaxed = {}, SaleHasReceipt = {};
    bool ReceiptsSpareOtherMoves = false; // the choice of receipts lets pass what is no sale

    QString OrderBy = "ARTICLE_ID";
};

// A row for each article that was there at the start or has moved: its opening balance, its movements under
// their headings, what its sales took, and its closing balance.
//
// The opening balance has the buy prices of its day and a delivery those of its invoice; what goes out has
// those of the last day. A correction without quantity makes up the difference.
std::unique_ptr<TDataSet> TurnoverRows(TTransaction& Transaction, const TTurnoverChoice& Choice);
