#pragma once

#include "Library/exchange/ServiceClient.h"

// The pharmacy talks to the health information system, the fund, the revenue agency, the drug agency and the
// verification of medicines through one service, the gateway TVNConnect, which signs and forwards.

// How long things may take, in ms.
struct TGatewayTimes {
    int Reply = 300000; // of silence
    int VerificationReply = 20000;
    int StateReply = 5000;
    int Second = 1000;   // the unit in which a service's start is waited for
    int BulkPoll = 5000; // between two questions for the results of a bulk request
    int BetweenChecks = 15 * 60000;
    int Rest = 2 * 60000; // the counter leaves a gateway alone that has kept a customer waiting in vain
};
inline TGatewayTimes GatewayTimes;

// Where the settings say that the pharmacy's gateway is: "http://server1:8090". A host that is given with
// "https://" before it is spoken to that way.
QString GatewayAddress();

// "host" or "https://host" with its port; without a host, this computer.
QString ServiceAddress(const QString& Host, int Port);

// A user who signs with a signature of his own may have a gateway of his own.
enum class TGateway { Shared, Personal };

// Call it in the main thread, which then keeps repainting while it waits for an answer.
TServiceClient CreateTVNConnectCommunicator(TGateway Which = TGateway::Shared);
