#pragma once

// The settings of rounding by which a sale was reckoned, as bits of SALE.ROUNDING. They stay with the sale,
// since the paid sum stays whatever the pharmacy chooses later. FN_DISCOUNTED_PRICE and SP_PRESCRIPTION_LINES
// read them, too.
enum ESaleRounding {
    srFiveSigns = 1, // this and the next two are for the fund's prescriptions
    srPatientSide = 2,
    srFundCut = 4,
    srPackPrice = 8 // for a free sale, after a discount by which the price is divided
};

int RoundingOfPharmacy();
