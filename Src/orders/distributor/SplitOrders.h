#pragma once

#include "Src/orders/internet/InternetOrder.h"

// An order may be limited in lines and in worth. What goes beyond it begins the next one, so that a window
// can hold several orders to one supplier.
struct TOrderLimits {
    bool IsOn = false;
    int Lines = 0; // 0 for any number
    Currency Sum;  // any sum when it is below a stotinka
    bool AreSet() const { return IsOn && (Lines > 0 || Sum >= Currency::FromUnits(100)); }
};
TOrderLimits ReadOrderLimits();
bool EditOrderLimits(); // asks the user; false when he gave up

// Whether one more line of this worth fits into the order. An order without lines takes any.
bool HasRoom(const TOrderLines& Order, const TOrderLimits& Limits, Currency Worth);

// Adds an empty order behind the others, and shows it.
void StartOrder(TInternetOrder& Order);

// Removes an order and shows the one that takes its place, or the last. The only one stays.
void RemoveOrder(TInternetOrder& Order, int Index);
bool RemoveEmptyOrders(TInternetOrder& Order); // true when there was an empty one

// Moves lines from the shown order, which goes when nothing is left of it. When there is no order To, a new
// one is made.
void MoveLines(TInternetOrder& Order, const std::vector<TOrderLine*>& Lines, int To);

// Moves all lines that take part in target actions into an order of their own. False when there are none.
bool GatherTargetActions(TInternetOrder& Order);

// Moves all lines into the first order.
void MergeOrders(TInternetOrder& Order);

// Divides lines that were proposed in one go: the shown order
// keeps those that fit, and the rest goes into further orders.
void DivideOrder(TInternetOrder& Order, const TOrderLimits& Limits);
