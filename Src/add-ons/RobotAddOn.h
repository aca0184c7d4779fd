#pragma once

#include "Src/counter/closing/SaleAddOn.h"

// The robot that stores whole packs on shelves of its own and hands out those of a new sale. Null while the
// pharmacy has none.
std::unique_ptr<TSaleAddOn> MakeRobotAddOn(TSaleHost& Host);
