#pragma once

#include "Platform/values/Currency.h"
#include "Src/documents/DiscountMethod.h"

#include <optional>

// How the price of a medicine is divided between the fund and the patient. Nothing
// here knows a document or the database: the prescription and its calculators count
// with the same functions. Prices are those of a pack, with VAT; quantities are
// atomic units; discounts are per cent, and are given on the patient's share only.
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
    bool FiveSigns = false;         // the rounding since 2019; the other two then don't count
    bool RoundsPatientSide = false; // the patient's share is rounded and not cut
    // The fund's share is rounded; otherwise the price of a unit is rounded, and the share is cut.
    bool RoundsFundShare = true;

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

// The patient's share of what one lot gives. The sum of these may differ from the line's share by a cent.
Currency PatientShareOfPart(const TFundPrices& Prices, double Discount, int Quantity);

// The discount of a line with which the patient pays that amount after the prescription's discount. It is
// never below 0. Nothing when no discount could change the amount.
std::optional<double> DiscountForPatientPrice(const TFundPrices& Prices, int Quantity, Currency PatientPrice,
                                              double PrescriptionDiscount);

// The amount after the prescription's discount: for all its lines, or for some of them.
Currency WithPrescriptionDiscount(Currency Amount, double Discount, TDiscountMethod DiscountMethod);
Currency WithDiscountOnChosenLines(Currency Amount, double Discount, TDiscountMethod DiscountMethod);

// What the fund pays for a quantity, in cents. The price of a unit counts with five decimals.
Currency FundShareByUnits(Currency UnitReimbursationPrice, int AtomicFactor, int Quantity);
