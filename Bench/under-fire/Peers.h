#pragma once

#include "Tests/Peers/chain/ChainServer.h"
#include "Tests/Peers/gateway/SimulatedGateway.h"
#include "Tests/Peers/orders/OrderingService.h"

// The services that the pharmacy calls: the gateway for its packs, the chain for its customers' points, a
// supplier for its orders. They survive every kill, and their books are compared with the pharmacy's.
struct TPeers {
    TSimulatedGateway Gateway;
    TSimulatedChain Chain;
    TOrderingService Supplier{TOrderingService::EDialect::Plain};
};
