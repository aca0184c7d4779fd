#pragma once

#include "Src/orders/window/OrderAddOn.h"

// The add-ons that a supplier's order has in a pharmacy of a chain, by its settings.
std::vector<TOrderAddOnMaker> ChainOrderAddOns();
