#pragma once

#include "Src/orders/lines/OrderLine.h"

// Orders goods from another pharmacy of the chain, and keeps
// a copy as a supplier order. False when the user gave up.
//
// OnSent takes the goods out of the order at hand as soon as the pharmacy has them. What fails after that is
// told, but never makes them go again. NumberText stands before the number that the pharmacy gave.
bool RequestFromChain(const TOrderLines& Goods, TDeliveryKind Store, int PharmID, const QString& NumberText,
                      const std::function<void()>& OnSent);
