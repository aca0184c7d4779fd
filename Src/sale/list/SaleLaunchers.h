#pragma once

#include "Src/counter/closing/KeysAhead.h"
#include "Src/sale/Sale.h"

// The windows of sales as the list and the main menu run them.

// Runs sale after sale for as long as they are confirmed; under Ordinance N-18 only while the cashier has
// called for the next one. Entered is called after each.
void EnterDirectSales(
    const std::function<void()>& Entered = [] {}, TKeyPresses FirstScan = {});
void EnterVeteranSales(const std::function<void()>& Entered = [] {});

// After a crash: offers to go on with the sale that was open. True when the user did.
bool OfferInterruptedSale();
