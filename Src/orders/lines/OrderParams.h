#pragma once

#include "Src/nomenclatures/articles/ArticleStock.h"

#include <QDateTime>
#include <QList>

#include <optional>

// How the quantities of an order are worked out. These numbers are stored with it.
enum EDemand { edByHand, edReserves, edSales, edSalesLessStock, edRefusals };

// A period of whole days ends at 00:00 of its last day, which counts.
struct TOrderPeriod {
    QDateTime From, To;
};
TOrderPeriod Today();

// What an order is for and what shall be proposed for it.
struct TOrderParams {
    TDeliveryKind Store = dkFreeSale;
    EDemand Demand = edByHand;
    TOrderPeriod Period = Today();
    QList<int> Groups, Producers; // empty for all
    bool WithDeliveriesOnly = true;
    bool WithInactive = true;
    int SupplierID = 0; // when set, only goods that this supplier has delivered before
    // When given, a line names the supplier who was the cheapest in this period.
    std::optional<TOrderPeriod> BestPrices;

    bool CountsSales() const { return Demand >= edSales; }
};
