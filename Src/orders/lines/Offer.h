#pragma once

#include "Platform/values/Currency.h"
#include "Src/nomenclatures/articles/ArticleStock.h"

#include <QDate>

#include <optional>
#include <vector>

// A promotion from a number of ordered packs on: a discount, or free packs.
struct TPromotionStep {
    int From = 0;
    double Discount = 0; // per cent
    int FreePacks = 0;
    QString FreeArticle = {}; // empty when it is the ordered article
};

// What one supplier says of an article, for one store.
struct TOffer {
    int SupplierID = 0;
    TDeliveryKind Store = dkFreeSale;
    int ArticleID = 0; // our article, linked by the supplier's code or the fund's; 0 when there is none
    QString Code;      // empty when the supplier doesn't know the article
    QString Name, NZOKCode, PromotionText;
    std::optional<Currency> Price; // of a pack with VAT, after the discount
    double Discount = 0;
    std::vector<TPromotionStep> Steps; // in the supplier's order, which needn't be that of the quantities
    QDate Expiry;
    std::optional<bool> InStock; // nothing when it wasn't asked for yet
    bool IsOpiate = false, InTargetAction = false, OnlyByPhone = false, IsZemmy = false;
    bool IsPromoted = false; // there is a text about the promotion, which is read on demand
    // Shows the first step while none is reached, so that the user knows what there is to gain.
    bool ShowsFirstStep = false;

    int StepCount() const; // the number of steps that can be reached
    QString ShownCode() const { return Code.isEmpty() ? "?????" : Code; }
    const TPromotionStep* StepFor(int Ordered) const; // the last step that is reached, or null
    const TPromotionStep* ShownStepFor(int Ordered) const;
    std::optional<Currency> PriceFor(int Ordered) const;
};

// Replaces the regular discount in the price by the promotion's, with the supplier's own roundings.
Currency PromotionPrice(Currency Price, double Discount, double PromotionDiscount);
