#pragma once

#include "Src/nomenclatures/articles/ArticleStock.h"

#include <QDateTime>
#include <QList>

#include <optional>

// How the quantities of an order come about; the numbers are stored with it.
enum EDemand { edByHand, edReserves, edSales, edSalesLessStock, edRefusals };

// An end at 00:00 takes in that day: whole days are told by their dates.
struct TOrderPeriod {
    QDateTime From, To;
};
TOrderPeriod Today();

// What an order is for and what shall be proposed for it.
struct TOrderParams {
    TDeliveryKind Store = dkFreeSale;
    EDemand Demand = edByHand;
    TOrderPeriod Period = Today();
    QList<int> Groups, Producers; // empty: all
    bool WithDeliveriesOnly = true;
    bool WithInactive = true;
    int SupplierID = 0;                     // above 0: only what he has delivered before
    std::optional<TOrderPeriod> BestPrices; // when given, a line names who was the cheapest then

    bool CountsSales() const { return Demand >= edSales; }
};
