#pragma once

#include "Src/orders/internet/OrderChannel.h"

enum class ESendMode { All, Shown, GivenUp };
ESendMode AskSendMode(); // asked when a window holds several orders

// Sends all orders, or the shown one, and shows what came of that. Orders that were sent leave the window;
// the others keep their places. True when nothing is left.
bool SendOrders(TInternetOrder& Order, TOrderChannel& Channel, ESendMode Mode);

// Shows what the distributor answered to an order, or to the question for a proforma.
void ShowAnswer(const TOrderAnswer& Answer, bool IsProforma);
