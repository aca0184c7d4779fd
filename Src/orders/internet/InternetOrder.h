#pragma once

#include "Src/orders/lines/OrderLine.h"

#include <memory>

// What one supplier shall get over the internet: one order, or several where the pharmacy limits their size.
struct TInternetOrder {
    TInternetOrder() { Orders.push_back(std::make_unique<TOrderLines>()); }

    TOrderParams Params;
    int SupplierID = 0;
    std::vector<std::unique_ptr<TOrderLines>> Orders; // never none
    int Shown = 0;
    std::vector<std::unique_ptr<TOrderLines>> Gone; // a window may still show one of them
    TOrderLines& Lines() const { return *Orders[Shown]; }

    bool IsProforma = false;               // asks only what the order would cost
    std::optional<TOrderPeriod> DueRebate; // paid out of the rebate that is due for this time
    bool IsRebateTold = false;             // the user knows how much that is
    QString SpecialFormNo;                 // without it no opiates
    std::optional<QDateTime> Delivery;     // nothing: with the next tour
    QString TourID;
    int PaymentAfterDays = 0;

    int StoredID = 0; // under which the pharmacy keeps it, and the supplier knows it; 0: not yet
    QString UnderWay; // file whose sending got no answer; whoever opens the order asks for its state first
};
