#pragma once

#include "Src/counter/closing/SaleAddOn.h"

// In a chain, what its other pharmacies and its central store have of the article that is being sold.
std::unique_ptr<TSaleAddOn> MakeAvailabilityAddOn(TSaleHost& Host);
