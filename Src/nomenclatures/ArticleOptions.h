#pragma once

#include "Src/core/EnvironmentVariables.h"

// What the pharmacy has settled about its master data.

// A chain with a central server: that one keeps the master data, and changes are requested of it.
bool IsVirelanMode();

// Users without the right to edit articles may still change shelves, additional information, prices and
// suppliers' codes.
inline const TEnvVar<bool> UnlockArticlePropsWhenUserHasNoRights{"UnlockArticlePropsWhenUserHasNoRights",
                                                                 false};

// The producer can be changed although the fund maintains the article.
inline const TEnvVar<bool> DoNotLockNZOKProducers{"DoNotLockNZOKProducers", false};

// Similar names are shown while the name of a new article is typed.
inline const TEnvVar<bool> AutoCheckNewArticleNameForExistence{"AutoCheckNewArticleNameForExistence", false};

// Is a promotional price kept above the supplier's one, and does a promotion replace the customer's
// discounts? The numbers say who decides: 0 always, 1 never, 2 each promotion.
inline const TEnvVar<bool> LimitSalePriceToSupplierPriceInDirectSale{
    "LimitSalePriceToSupplierPriceInDirectSale", false};
inline const TEnvVar<int> SingleArticlePromOptions{"SingleArticlePromOptions", 0};
inline const TEnvVar<int> ArticlePromotionDiscountLimitationOptions{
    "ArticlePromotionDiscountLimitationOptions", 0};

// Rates of VAT as the pharmacy's fiscal device knows them.
struct TVATRate {
    int ID;
    double VAT;
    QString Description;
};
QList<TVATRate> GetVATRates();
