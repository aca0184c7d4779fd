#pragma once

#include "Src/counter/closing/SaleAddOn.h"

// Shows what the chain's other pharmacies and its central store have of the article that is being sold.
std::unique_ptr<TSaleAddOn> MakeAvailabilityAddOn(TSaleHost& Host);
