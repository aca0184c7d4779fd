#pragma once

#include "Src/orders/lines/OrderParams.h"
#include "Src/orders/lines/Wanted.h"

class QWidget;

// Lets the user choose goods from a supplier's catalogue, one or several at once as the settings say.
std::vector<TWanted> ChooseOffers(int SupplierID, TDeliveryKind Store, QWidget* Owner);
