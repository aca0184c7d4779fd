#pragma once

#include "Platform/values/Currency.h"

#include <QDate>
#include <QMap>

#include <array>
#include <memory>

class TQuery;

enum TTier { tiGood, tiRegular, tiVIP };

// Three tiers of customers, each reached by a number of visits or a turnover,
// and each with its discount. A higher tier has a higher threshold. A tier
// with a threshold of 0 is not in use, and neither are those above it.
struct TTiers {
    Currency Step; // the least difference between two thresholds
    std::array<Currency, 3> Thresholds = {};
    std::array<Currency, 3> Discounts = {};

    void SetThreshold(int Tier, Currency Value); // moves the other thresholds if need be
};

// The customers who get a discount for what they bought in
// a period: on free sales, or on the fund's prescriptions.
struct TTierPromotion {
    bool IsNZOK = false;
    bool IsByTurnover = false;
    QDate StartDate, EndDate;
    TTiers Tiers;
};

// The customers who reach a tier, with ID, NAME, VISITS or TURNOVER, DISCOUNT, TEL and EGN.
std::unique_ptr<TQuery> OpenTierCustomers(const TTierPromotion& Promotion);

// Writes two scripts into the folder of backups, which can put the discounts of all customers and patients
// back as they are now.
void BackUpCustomerDiscounts();
void StoreTierDiscounts(bool IsNZOK, const QMap<int, Currency>& ByCustomer);
