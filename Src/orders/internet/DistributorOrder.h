#pragma once

#include "Src/orders/internet/InternetOrderForm.h"

// For any window that orders from the distributor, whichever of his servers it talks to.
TInternetOrderRules DistributorRules(const QString& Name, const QString& KeptFile);

// Where the program orders for another site, nothing is kept for later: what there is is this pharmacy's.
QString KeptFileOf(const QString& Name);

// The unfinished order for that store, or a new one. Those for the other store go on waiting.
std::unique_ptr<TInternetOrderForm>
ResumeOrBegin(TDeliveryKind Store, const std::function<std::unique_ptr<TInternetOrderForm>()>& New);

// Goes to his server like any other, but by the catalogue of his ordering service, with its top offers.
void OpenCataloguedOrder(bool AsksStock);
