#pragma once

#include "Platform/values/Currency.h"
#include "Src/nomenclatures/articles/ArticleStock.h"

#include <QDate>

#include <optional>
#include <vector>

// From a number of ordered packs on, a discount or packs given free.
struct TPromotionStep {
    int From = 0;
    double Discount = 0; // per cent
    int FreePacks = 0;
    QString FreeArticle = {}; // when it isn't the same
};

// What one supplier says of an article, for one store.
struct TOffer {
    int SupplierID = 0;
    TDeliveryKind Store = dkFreeSale;
    int ArticleID = 0; // ours, linked by his code or by the fund's; 0: none
    QString Code;      // empty: he doesn't know the article
    QString Name, NZOKCode, PromotionText;
    std::optional<Currency> Price; // of a pack with VAT, after the discount
    double Discount = 0;
    std::vector<TPromotionStep> Steps; // in the supplier's order, which needn't be that of the quantities
    QDate Expiry;
    std::optional<bool> InStock; // nothing: not asked yet
    bool IsOpiate = false, InTargetAction = false, OnlyByPhone = false, IsZemmy = false;
    bool IsPromoted = false;     // there is a text about it, which is read when somebody wants it
    bool ShowsFirstStep = false; // while no step is reached, so that the user knows what is to be had

    int StepCount() const; // those that can be reached
    QString ShownCode() const { return Code.isEmpty() ? "?????" : Code; }
    const TPromotionStep*
    StepFor(int Ordered) const; // the last one that is reached; none where there is none
    const TPromotionStep* ShownStepFor(int Ordered) const;
    std::optional<Currency> PriceFor(int Ordered) const;
};

// Takes the regular discount off again and the promotion's on, with the supplier's own roundings.
Currency PromotionPrice(Currency Price, double Discount, double PromotionDiscount);
