#pragma once

#include "Platform/values/Currency.h"

#include <QHash>

#include <functional>
#include <optional>

class TSale;
class TSaleItem;
class TDeliverySale;

// What the editors do to the discounts of a whole sale. The line that is being entered counts as one of its
// lines.

void ApplyDefaultDiscount(TSaleItem& Line); // what article and customer bring, and the additional one
void ApplyDefaultDiscounts(TSale& Sale);

// The discounts that the user has given to the lots of a line in place of the usual ones. They are what the
// customer was told: another quantity doesn't end them.
//
//     const TTypedDiscounts Typed(Line);
//     ... // its quantity comes from the lots anew, with the usual discounts
//     if (!Typed.Restore(Line)) ... // some of it is sold without them
class TTypedDiscounts {
public:
    explicit TTypedDiscounts(const TSaleItem& Line);

    bool Restore(TSaleItem& Line) const;

private:
    struct TTerms {
        double Markup, Discount; // what went into the price, and what comes off it
        bool operator==(const TTerms&) const = default;
    };
    static TTerms TermsOf(const TDeliverySale& Part);

    QHash<int, std::optional<TTerms>> FOfLots; // none where a lot has the usual ones
    std::optional<TTerms> FOfLine;             // where all had the same, for those that join them
    bool FIsAnyTyped = false;
};
void ApplyVeteranDiscountRules(TSale& Sale);
void DiscountDownToBuyPrices(TSale& Sale);

// The discount of the sale that takes so much more off the amount to pay. Raises where nothing would be left.
void AddDiscountSum(TSale& Sale, Currency Sum);

// Lowers the discount of the sale where it would take a lot below its lowest price. Where the pharmacy asks
// first, MayLower does so, once for each line. True when it was lowered.
bool LimitSaleDiscount(TSale& Sale, const std::function<bool(const TSaleItem& Line)>& MayLower);
