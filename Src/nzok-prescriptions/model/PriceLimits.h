#pragma once

#include "Platform/values/Currency.h"

class TArticle;

// The fund's two bounds on the price of a pack, and the questions that go with them.

bool ConfirmRaiseToReimbursement();

bool ConfirmLowerToMaxPrice(Currency Price, Currency MaxPrice);
