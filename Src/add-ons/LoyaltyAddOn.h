#pragma once

#include "Src/counter/closing/SaleAddOn.h"

// The customer's card in the chain's loyalty programme: a page with its points and what they can buy, the
// points of the sale, and its registration behind the receipt. Null where the pharmacy doesn't take part.
std::unique_ptr<TSaleAddOn> MakeLoyaltyAddOn(TSaleHost& Host);
