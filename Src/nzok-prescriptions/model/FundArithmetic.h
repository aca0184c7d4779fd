#pragma once

#include "Platform/values/Currency.h"
#include "Src/documents/DiscountMethod.h"

#include <optional>

// How the price of a medicine falls to the fund and to the patient. Nothing here knows a document or the
// database: the prescription and its calculators count with the same functions. Prices are those of a pack,
// with VAT; quantities are atomic units; discounts are per cent, and are given on the patient's share only.
//
// SP_PRESCRIPTION_LINES and SP_PRESCRIPTION_TOTAL repeat these roundings for lists and reports.

struct TFundPrices {
    Currency UnitSalePrice = {};
    Currency UnitReimbursationPrice = {};
    int AtomicFactor = 1; // atomic units in a pack, at least 1
    TDiscountMethod DiscountMethod = dmMathematical;
};

// The fund has changed its way of rounding over the years; the pharmacy chooses.
struct TFundRounding {
    bool FiveSigns = false;         // as since 2019; the other two don't count then
    bool RoundsPatientSide = false; // the patient's share is rounded, not cut
    bool RoundsFundShare = true;    // else the price of a unit is rounded, and the share is cut

    static TFundRounding Of(int SaleRounding); // bits of ESaleRounding
};

struct TFundShares {
    Currency Reimbursation = {};
    Currency Patient = {};
    Currency PatientNoDiscount = {};

    bool operator==(const TFundShares&) const = default;
};

Currency CutToCents(Currency Amount); // toward zero

Currency DiscountedPackPrice(const TFundPrices& Prices, double Discount);

TFundShares ShareLine(const TFundPrices& Prices, double Discount, int Quantity, TFundRounding Rounding);

// The same for the part of a line that one lot gives; the parts may miss their line by a cent.
Currency PatientShareOfPart(const TFundPrices& Prices, double Discount, int Quantity);

// Of a line, so that the patient pays that amount after the prescription's discount too. It is never below 0,
// and nothing where no discount could change the amount.
std::optional<double> DiscountForPatientPrice(const TFundPrices& Prices, int Quantity, Currency PatientPrice,
                                              double PrescriptionDiscount);

// The prescription's discount on the sum of its lines, and on the sum of some of them.
Currency WithPrescriptionDiscount(Currency Amount, double Discount, TDiscountMethod DiscountMethod);
Currency WithDiscountOnChosenLines(Currency Amount, double Discount, TDiscountMethod DiscountMethod);

// What the fund pays for a quantity, to five decimals of a unit's price, in cents.
Currency FundShareByUnits(Currency UnitReimbursationPrice, int AtomicFactor, int Quantity);
