#pragma once

#include "Src/orders/lines/OrderLine.h"

// Adds what should be ordered, by name. The user sees that it goes on and may give it up: then the lines are
// as they were.
void Propose(const TOrderParams& Params, TOrderLines& Lines);
