#pragma once

#include "Src/orders/internet/OrderChannel.h"

struct TSendingChecks {
    bool ComparesFundCodes = true; // compares our fund codes with the supplier's
    bool ChecksDuplicates = true;  // lines that repeat a fund code aren't sent
    // Takes off what was ordered today already; otherwise the user goes on or stops.
    bool MayTakeOffToday = true;
    bool DropsDifferent = true; // drops lines whose fund codes differ, when the user goes on
};

// Checks all orders first, and then asks the user. False when the order shall not go. Lines that can't be
// sent are dropped.
bool CheckBeforeSending(TInternetOrder& Order, const std::vector<TEarlierLine>& Today,
                        const TSendingChecks& Checks, const QString& SupplierName);
