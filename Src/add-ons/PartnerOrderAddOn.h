#pragma once

#include "Src/counter/closing/SaleAddOn.h"

// Sells what a partner of the chain has ordered, and tells the chain what has become of the order.
std::unique_ptr<TSaleAddOn> MakePartnerOrderAddOn(TSaleHost& Host);
