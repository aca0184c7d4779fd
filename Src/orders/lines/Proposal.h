#pragma once

#include "Src/orders/lines/OrderLine.h"

// Adds goods that should be ordered, sorted by name. The user sees how far it is. When he gives it up, the
// lines are as they were.
void Propose(const TOrderParams& Params, TOrderLines& Lines);
