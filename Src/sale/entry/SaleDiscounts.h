#pragma once

#include "Platform/values/Currency.h"

#include <QHash>

#include <functional>
#include <optional>

class TSale;
class TSaleItem;
class TDeliverySale;

// What the editors do to the discounts of a whole sale. The
// line that is being entered counts as one of its lines.

// The discount that article and customer bring, with the additional one of the sale.
void ApplyDefaultDiscount(TSaleItem& Line);
void ApplyDefaultDiscounts(TSale& Sale);

// The discounts that the user has given to the lots of a line in place of the usual ones. The customer was
// told of them, so they hold for another quantity, too.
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

    QHash<int, std::optional<TTerms>> FOfLots; // nothing where a lot has the usual terms
    std::optional<TTerms> FOfLine; // the terms that all lots had in common, for lots that join them
    bool FIsAnyTyped = false;
};
void ApplyVeteranDiscountRules(TSale& Sale);
void DiscountDownToBuyPrices(TSale& Sale);

// Raises the discount of the sale so that the customer pays this sum less. Refuses where nothing would be
// left to pay.
void AddDiscountSum(TSale& Sale, Currency Sum);

// Lowers the discount of the sale where it would take a lot below its lowest price. Where the pharmacy asks
// first, MayLower asks, once for each line. True when the discount was lowered.
bool LimitSaleDiscount(TSale& Sale, const std::function<bool(const TSaleItem& Line)>& MayLower);
