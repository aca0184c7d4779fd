#pragma once

#include "Src/orders/services/OrderingService.h"

// A delivery note as the text that is received by itself like any supplier's file: a line for each article,
// with tabs between the fields.
QStringList ToDeliveryLines(const TDeliveryNote& Note);
