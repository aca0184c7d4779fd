#pragma once

#include "Src/orders/window/OrderAddOn.h"

// What a pharmacy of a chain has in a supplier's order beside the others, by its settings.
std::vector<TOrderAddOnMaker> ChainOrderAddOns();
