#pragma once

#include "Platform/values/Currency.h"

#include <functional>

class TSale;
class TSaleItem;

// What the editors do to the discounts of a whole sale. The line that is being entered counts as one of its
// lines.

void ApplyDefaultDiscount(TSaleItem& Line); // what article and customer bring, and the additional one
void ApplyDefaultDiscounts(TSale& Sale);
void ApplyVeteranDiscountRules(TSale& Sale);
void DiscountDownToBuyPrices(TSale& Sale);

// The discount of the sale that takes so much more off the amount to pay. Raises where nothing would be left.
void AddDiscountSum(TSale& Sale, Currency Sum);

// Lowers the discount of the sale where it would take a lot below its lowest price. Where the pharmacy asks
// first, MayLower does so, once for each line. True when it was lowered.
bool LimitSaleDiscount(TSale& Sale, const std::function<bool(const TSaleItem& Line)>& MayLower);
