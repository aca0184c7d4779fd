#pragma once

#include "Platform/values/Currency.h"

// How a remainder is treated. Settings store the mode as a number; every other number means down.
enum TRoundingMode : uchar {
    rmHalfUp = 0, // half and more goes away from zero
    rmUp = 1,     // any remainder goes away from zero
    rmDown = 2,   // the remainder is dropped
};

// Every rounding of money in the program. Factor says how many parts a whole has: 100 rounds to two decimals,
// 1 to whole numbers, 10000 is the finest.
Currency RND(int Factor, uchar Mode, Currency Value);
inline Currency RoundCurrencyTo2(uchar Mode, Currency Value)
{
    return RND(100, Mode, Value);
}
inline Currency RoundCurrencyTo3(uchar Mode, Currency Value)
{
    return RND(1000, Mode, Value);
}

// Rounds quantities and rates in floating point. The product of value and factor counts to four decimals:
// what lies below them is taken for an error of arithmetic.
double RoundByMode(uchar Mode, double Value, double Factor);

// Rounds to 5 decimals and more. RND serves fewer.
double RoundExtended(int Decimals, uchar Mode, double Value);
