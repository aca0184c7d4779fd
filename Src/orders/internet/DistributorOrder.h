#pragma once

#include "Src/orders/internet/InternetOrderForm.h"

// The rules of any window that orders from the distributor, whichever of his servers it talks to.
TInternetOrderRules DistributorRules(const QString& Name, const QString& KeptFile);

// The file in which an unfinished order waits. Empty when the program orders for another site: kept orders
// are this pharmacy's.
QString KeptFileOf(const QString& Name);

// Opens the unfinished order for that store, or a new one. Orders for the other store go on waiting.
std::unique_ptr<TInternetOrderForm>
ResumeOrBegin(TDeliveryKind Store, const std::function<std::unique_ptr<TInternetOrderForm>()>& New);

// Opens an order by the catalogue of the distributor's ordering service, with its top offers. It goes to his
// own server like any other.
void OpenCataloguedOrder(bool AsksStock);
