#pragma once

#include "Src/orders/internet/InternetOrderForm.h"

// A window that orders by way of the supplier's ordering service. The distributor has one too, beside his own
// server: there his catalogue, promotions and kept order work as they do with that.
std::unique_ptr<TInternetOrderForm> NewServiceOrder(int SupplierID);

// An order that was sent, at the prices of that day.
void ShowSentOrder(TInternetOrderForm& Form, int ID);

void OpenServiceOrder(int SupplierID);
