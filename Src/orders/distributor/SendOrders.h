#pragma once

#include "Src/orders/internet/OrderChannel.h"

enum class ESendMode { All, Shown, GivenUp };
ESendMode AskSendMode(); // where a window holds several orders

// Sends all orders, or the shown one, and shows what came of it. Those that were sent leave; the others stay
// in their order. True when nothing is left.
bool SendOrders(TInternetOrder& Order, TOrderChannel& Channel, ESendMode Mode);

// What the distributor answered to one order or to the question for a proforma.
void ShowAnswer(const TOrderAnswer& Answer, bool IsProforma);
