#pragma once

#include "Src/fiscal/receipts/Receipt.h"

// The cash registers from before Ordinance N-18 are driven by their makers' software: the receipt is written
// as a file in the maker's syntax, which that software picks up or is started with.

// The values of the setting CashRegisterType.
enum TCashRegisterType {
    crCarat,
    crDatecs,
    crEltrade,
    crDatecsFisk,
    crElektron,
    crEltradeFisk,
    crDaisy,
    crElka2000
};

// Hands the receipt to the workstation's register: an invoice with its copy, a prescription with the second
// receipt for the fund's share where the settings ask for one. Raises when it was not handed over.
void PrintOnOlderRegister(TReceipt Receipt);

// The register's number for the payment type under which the settings book the fund's share.
int GetLegacyFundPaymentNumber(TCashRegisterType Register);

// How both Eltrade models number a payment, given their number for a card.
int EltradePaymentCode(const TReceiptPayment& Payment, int Card);

// Each prints one receipt on its kind of register.
void PrintOnCarat(const TReceipt& Receipt);
void PrintOnDatecs(const TReceipt& Receipt);
void PrintOnDatecsFisk(const TReceipt& Receipt);
void PrintOnDaisy(const TReceipt& Receipt);
void PrintOnElka2000(const TReceipt& Receipt);
void PrintOnEltrade(const TReceipt& Receipt);
void PrintOnEltradeFisk(const TReceipt& Receipt);
void PrintOnElektron(const TReceipt& Receipt);
