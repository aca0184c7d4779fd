#pragma once

#include "Src/core/documents/DeliveryKind.h"

#include <QDateTime>

// The pharmacy's own copy of what the chain's central store
// has, for the counter: it is looked up without asking anybody.

bool HasCentralAvailability(int ArticleID, TDeliveryKind Store);

// Asks the service anew and replaces the copy, or leaves it as it was.
void RefreshCentralAvailableArticles();
QDateTime CentralAvailabilityDate(); // invalid when it was never fetched
