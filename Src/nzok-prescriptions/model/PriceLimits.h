#pragma once

#include "Platform/values/Currency.h"

class TArticle;

// The fund's two limits for the price of a pack, and the questions about them.

bool ConfirmRaiseToReimbursement();

bool ConfirmLowerToMaxPrice(Currency Price, Currency MaxPrice);
