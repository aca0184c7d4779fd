#pragma once

#include "Src/orders/services/OrderingService.h"

// Makes a delivery note the text of a delivery file, which is received like any supplier's: a line for each
// article, with tabs between the fields.
QStringList ToDeliveryLines(const TDeliveryNote& Note);
