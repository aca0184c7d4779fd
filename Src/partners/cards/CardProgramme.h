#pragma once

#include "Platform/values/Currency.h"

// A manufacturer's programme that gives the holders of its
// cards a discount. The numbers are those of FUND_SALE.FUND_ID.
enum TCardProgramme { cpNone, cpPfizer, cpMerz };

inline constexpr TCardProgramme CardProgrammes[] = {cpPfizer, cpMerz};

bool HasContract(TCardProgramme Programme); // the pharmacy takes part in it

// What a programme grants for the article of one line.
struct TCardTerms {
    TCardProgramme Programme = cpNone;
    QString ProductCode = {};
    double StandardDiscount = 0;  // per cent
    Currency USPDiscountSum = {}; // off the price of each pack
    int MaxPackQuantity = 0;

    bool operator==(const TCardTerms&) const = default;
};
