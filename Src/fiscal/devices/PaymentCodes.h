#pragma once

#include "Src/fiscal/FiscalDeviceSettings.h"

#include <span>

// A way to pay as a family of devices knows it: what the command sends, and what the family calls it.
struct TPaymentCode {
    const char* Code;
    const char* Name;
};

// The family's list; its devices are told a payment by the place in it. A keypad matters to dtDatecs alone.
std::span<const TPaymentCode> PaymentCodes(TFiscalDeviceType Family, bool IsKeyPadFiscalDevice);

// What the configured device is sent for a place in its family's list; another place raises EError.
QString PaymentCode(TFiscalDeviceType Family, int PaymentIndex);
