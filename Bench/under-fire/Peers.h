#pragma once

#include "Tests/Peers/chain/ChainServer.h"
#include "Tests/Peers/gateway/SimulatedGateway.h"
#include "Tests/Peers/orders/OrderingService.h"

// Whom the pharmacy speaks to: the gateway about its packs, the chain about its customers' points, a supplier
// about its orders. They outlive every kill, and their books are held against the pharmacy's.
struct TPeers {
    TSimulatedGateway Gateway;
    TSimulatedChain Chain;
    TOrderingService Supplier{TOrderingService::EDialect::Plain};
};
