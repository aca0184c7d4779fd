#pragma once

#include "Src/orders/internet/OrderChannel.h"

struct TSendingChecks {
    bool ComparesFundCodes = true; // ours with the supplier's
    bool ChecksDuplicates = true;  // a fund code on two lines is none to send
    bool MayTakeOffToday = true;   // what was ordered today already; otherwise the user goes on or stops
    bool DropsDifferent = true;    // lines whose fund codes differ go, when the user goes on
};

// Looks at all orders first and asks then. False when the order shall not go; lines that can't go are gone.
bool CheckBeforeSending(TInternetOrder& Order, const std::vector<TEarlierLine>& Today,
                        const TSendingChecks& Checks, const QString& SupplierName);
