#pragma once

#include "Src/orders/internet/InternetOrder.h"

// An order may be limited in lines and in worth. What goes beyond it begins the next one, so that a window
// can hold several orders to one supplier.
struct TOrderLimits {
    bool IsOn = false;
    int Lines = 0; // 0: any number
    Currency Sum;  // below a stotinka: any
    bool AreSet() const { return IsOn && (Lines > 0 || Sum >= Currency::FromUnits(100)); }
};
TOrderLimits ReadOrderLimits();
bool EditOrderLimits(); // asks the user; false when he gave up

// Whether one more line of that worth fits in. An order without lines takes any.
bool HasRoom(const TOrderLines& Order, const TOrderLimits& Limits, Currency Worth);

// The shown order is the new one, behind the others.
void StartOrder(TInternetOrder& Order);

// The one in its place is shown then, or the last. The only one stays.
void RemoveOrder(TInternetOrder& Order, int Index);
bool RemoveEmptyOrders(TInternetOrder& Order); // true when there was one

// From the shown order, which goes when nothing is left of it. To an order that isn't there: a new one.
void MoveLines(TInternetOrder& Order, const std::vector<TOrderLine*>& Lines, int To);

// What takes part in target actions, in whichever order, gets one of its own; false when there is nothing.
bool GatherTargetActions(TInternetOrder& Order);

// All lines into the first.
void MergeOrders(TInternetOrder& Order);

// What is proposed in one go: the lines of the shown order, as far as they fit, and further orders for the
// rest.
void DivideOrder(TInternetOrder& Order, const TOrderLimits& Limits);
