#pragma once

#include "Src/counter/closing/SaleAddOn.h"

// The packs of verified medicines in a sale's window: scanned into their lines, missed before the sale is
// saved, and reported as supplied, at the scan or after the save. Null where no packs are verified.
std::unique_ptr<TSaleAddOn> MakePacksAddOn(TSaleHost& Host);
