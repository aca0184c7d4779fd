#pragma once

#include "Platform/values/Currency.h"

// The rows of N_PAYMENT_TYPE that rules depend on. All others are cards of some kind.
enum class TPaymentType {
    ptCash = 1,
    ptCard = 2,
    ptBank = 5,
    ptDeferred = 6,
    ptFirstAdded = 7, // from here to the voucher: types that the older cash registers don't know
    ptVoucher = 13,
    ptMixed = 14,
};
using enum TPaymentType;

// Does a document that is paid this way get a fiscal receipt? A deferred payment does for an amount above 0.
constexpr bool IsFiscalReceiptPaymentType(TPaymentType PaymentType, Currency Amount = 0)
{
    if (PaymentType == ptDeferred)
        return Amount > 0;
    return PaymentType >= ptCash && PaymentType <= ptMixed && PaymentType != ptBank;
}
