#pragma once

// The settings of rounding that a sale was reckoned by, as bits of SALE.ROUNDING. It keeps them: what was
// paid stays, whatever the pharmacy chooses later. FN_DISCOUNTED_PRICE and SP_PRESCRIPTION_LINES read them,
// too.
enum ESaleRounding {
    srFiveSigns = 1, // these three are of the fund's prescriptions
    srPatientSide = 2,
    srFundCut = 4,
    srPackPrice = 8 // in a free sale, after a discount that divides
};

int RoundingOfPharmacy();
