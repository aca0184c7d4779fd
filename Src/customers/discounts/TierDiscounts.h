#pragma once

#include "Platform/values/Currency.h"

#include <QDate>
#include <QMap>

#include <array>
#include <memory>

class TQuery;

enum TTier { tiGood, tiRegular, tiVIP };

// Three tiers of customers, each reached by so many visits or so much turnover, and each with its discount.
// Thresholds rise strictly; a tier whose threshold is 0 is not in use, nor are those above it.
struct TTiers {
    Currency Step; // the least distance of two thresholds
    std::array<Currency, 3> Thresholds = {};
    std::array<Currency, 3> Discounts = {};

    void SetThreshold(int Tier, Currency Value); // the other tiers make way
};

// Who is rewarded: for what he bought in a period, with a discount on free sales or on the fund's
// prescriptions.
struct TTierPromotion {
    bool IsNZOK = false;
    bool IsByTurnover = false;
    QDate StartDate, EndDate;
    TTiers Tiers;
};

// ID, NAME, VISITS or TURNOVER, DISCOUNT, TEL and EGN of those who reach a tier.
std::unique_ptr<TQuery> OpenTierCustomers(const TTierPromotion& Promotion);

// Two scripts in the folder of backups, which put the discounts of all customers and patients back as they
// are now.
void BackUpCustomerDiscounts();
void StoreTierDiscounts(bool IsNZOK, const QMap<int, Currency>& ByCustomer);
