#pragma once

#include "Src/orders/internet/InternetOrderForm.h"
#include "Src/orders/services/ServiceChannel.h"

// A window that orders by way of the supplier's ordering service. The distributor has such a service, too,
// beside his own server, for orders that other programs have written.
std::unique_ptr<TInternetOrderForm> NewServiceOrder(int SupplierID, const TServiceLogin& LogIn = {});

// Shows an order that was sent, at the prices of that day.
void ShowSentOrder(TInternetOrderForm& Form, int ID);

void OpenServiceOrder(int SupplierID);

// Hands goods over, by the supplier's codes, to an order for
// that store. Answers the goods that the order doesn't take.
std::vector<TWanted> OrderFromService(int SupplierID, const std::vector<TWanted>& Wanted, TDeliveryKind Store,
                                      const TServiceLogin& LogIn = {});
