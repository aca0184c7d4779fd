#pragma once

#include "Src/counter/closing/SaleAddOn.h"

// The customers' cards in the makers' programmes: what they take off the price, how much may be sold on them,
// and the order that tells the programme of the sale. Null where the pharmacy takes part in none.
std::unique_ptr<TSaleAddOn> MakeCardsAddOn(TSaleHost& Host);
