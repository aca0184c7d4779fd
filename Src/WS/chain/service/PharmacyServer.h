#pragma once

#include "Library/exchange/ComponentStream.h"

// The messages between a pharmacy and the server that keeps its chain's master data: logins, changes that the
// centre is asked for, archives and files in packets.
const TComponentProtocol& PharmacyServerProtocol();

// A message with the values that its class begins with.
TComponent NewPharmacyServerMessage(const QString& Class);

// Has the whole of it arrived? The customer's data travel with their size beside them, and so does a packet.
bool IsCustomerInfoComplete(const TComponent& Login);
bool IsDataComplete(const TComponent& Packet);
