#pragma once

#include "Src/documents/DiscountMethod.h"
#include "Src/fiscal/documents/Cents.h"

#include <cmath>

// The sums and roundings of a retail sale. SP_SALE_TOTAL and the functions that it calls repeat them for
// lists and reports: what changes here changes there, too.

inline constexpr Currency Cent = Currency::FromUnits(100);

// The lowest discount of the method that divides by 100 % plus the discount: for -100 there is no result.
inline constexpr double LowestDividingDiscount = -99.99;

inline double Discounted(Currency Amount, double Percent, TDiscountMethod Method)
{
    return Method == dmMathematical
               ? Amount.ToDouble() * (1 - Percent / 100)
               : Amount.ToDouble() / (1 + std::max(Percent, LowestDividingDiscount) / 100);
}

// Cuts an amount that was not held to four decimals before. Where floating point misses the next step by a
// trifle, that step counts.
inline Currency CutTo(int Parts, double Amount)
{
    return Currency(std::trunc(Amount * Parts + std::copysign(1e-6, Amount)) / Parts);
}
inline Currency HalfUpToCents(double Amount)
{
    return CutTo(100, Amount + 0.005);
}

inline double RoundPercent(double Percent)
{
    return ToCents(Currency(Percent)).ToDouble();
}

// Adds up a value of each item: SumOf(Items, &TSaleItem::GetTotalPrice).
template <typename TList, typename TValueOf>
auto SumOf(const TList& List, TValueOf ValueOf)
{
    std::decay_t<decltype(std::invoke(ValueOf, *List.begin()))> Sum{};
    for (const auto& Each : List)
        Sum += std::invoke(ValueOf, Each);
    return Sum;
}
