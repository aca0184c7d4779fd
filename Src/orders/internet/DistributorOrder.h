#pragma once

#include "Src/orders/internet/InternetOrderForm.h"

// For any window that orders from the distributor, whichever of his servers it talks to.
TInternetOrderRules DistributorRules(const QString& Name, const QString& KeptFile);
