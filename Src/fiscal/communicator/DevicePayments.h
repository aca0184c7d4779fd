#pragma once

#include "Src/fiscal/documents/PaymentTypes.h"
#include "Src/fiscal/FiscalDeviceSettings.h"

// Scripts and settings name a payment by an index that is the same for all
// devices: 0 cash, 1 a credit card, 2 and 4 the fund, 3 a debit card, 5 to
// 19 those that can be programmed. Each family has its own code for it.
inline constexpr int FDPaymentIndexCount = 20;

// The code of the workstation's family; an unknown index is cash.
int MapFDPaymentIndex(int Index);

QString GetFDPaymentName(int Index, TFiscalDeviceType Family, bool HasKeyPad);

// One index for each payment that the family tells apart.
QList<int> GetFDPaymentIndexList(TFiscalDeviceType Family, bool HasKeyPad);

// The index under which a payment type of the program is booked when nothing is mapped.
int SalePaymentTypeToFDPayment(TPaymentType PaymentType);
