#pragma once

#include "Library/Controls/KeyedItems.h"
#include "Src/fiscal/documents/PaymentTypes.h"

#include <QString>

// Small things that the windows of all kinds of sale ask and do.

TKeyItems SinglePaymentTypeItems(); // to choose from: all but the mixed one

// False for the type under which the cash register books what the fund pays.
bool IsPaymentTypeAllowedForSale(TPaymentType PaymentType);

// The type itself; or cash, with a word to the user, for the one under which the device books the fund's
// share.
TPaymentType AllowedPaymentType(TPaymentType Type);

int NextDocumentNo(int SaleType); // certain only under the lock of the sales

int GetFirstCorrectionNo(int SaleID); // of its credit notes; 0 when it has none

void SetSalePaymentType(int SaleID, TPaymentType PaymentType); // of a stored sale; never the mixed one

// Warns of sales, or of the fund's prescriptions, that are dated after now: a sign of a wrong clock. Empty
// when there are none.
QStringList ListFutureDatedSales(bool Retail);
