#pragma once

#include "Library/exchange/ComponentStream.h"

// The messages between a pharmacy and the distributor's order server.
const TComponentProtocol& DistributorProtocol();

// The class that answers a command.
QString DistributorReplyTo(const QString& Command);
