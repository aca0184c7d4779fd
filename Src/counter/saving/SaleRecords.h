#pragma once

#include "Library/Controls/KeyedItems.h"
#include "Src/fiscal/documents/PaymentTypes.h"

#include <QString>

// Small things that the windows of all kinds of sale ask and do.

TKeyItems SinglePaymentTypeItems(); // all payment types but the mixed one

// False for the type under which the cash register books what the fund pays.
bool IsPaymentTypeAllowedForSale(TPaymentType PaymentType);

// Answers the type itself. Instead of the type under which the cash register books the fund's share it tells
// the user and answers cash.
TPaymentType AllowedPaymentType(TPaymentType Type);

int NextDocumentNo(int SaleType); // certain only under the lock of the sales

int GetFirstCorrectionNo(int SaleID); // the first credit note of the sale; 0 when it has none

void SetSalePaymentType(int SaleID, TPaymentType PaymentType); // for a stored sale; never the mixed type

// Tells of sales, or of the fund's prescriptions, that are dated after now: a sign of a wrong clock. Empty
// when there are none.
QStringList ListFutureDatedSales(bool Retail);
