#pragma once

#include "Src/orders/internet/InternetOrderForm.h"

// For any window that orders from the distributor, whichever of his servers it talks to.
TInternetOrderRules DistributorRules(const QString& Name, const QString& KeptFile);

// Goes to his server like any other, but by the catalogue of his ordering service, with its top offers.
void OpenCataloguedOrder(bool AsksStock);
