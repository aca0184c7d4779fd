#pragma once

#include "Library/values/Rounding.h"

// An amount as a receipt knows it: in whole cents, halves away from zero.
inline Currency ToCents(Currency Amount)
{
    return RoundCurrencyTo2(rmHalfUp, Amount);
}
