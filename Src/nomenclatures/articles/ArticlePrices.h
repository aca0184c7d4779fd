#pragma once

#include "Platform/values/Currency.h"
#include "Src/core/documents/DeliveryKind.h"

#include <QDateTime>
#include <QString>

class TArticle;

// What is known about the prices of an article, without loading it.

struct TDeliveryPrices {
    Currency SupplierUnitPrice; // both are 0 when there was no delivery
    Currency SalePrice;
};

// Prices of the newest lot. dkConsignment searches free sale and consignment together.
TDeliveryPrices GetArticleLastDeliveryPrices(int ArticleID, TDeliveryKind Store);
TDeliveryPrices GetArticleBeforeLastDeliveryPrices(int ArticleID, TDeliveryKind Store);

struct TDefaultSalePrices {
    Currency DirectSale;
    Currency NZOK;
};
TDefaultSalePrices GetArticleDefaultSalePrices(int ArticleID);
// The fund's price for all stores but free sale.
Currency GetArticleDefaultSalePrice(int ArticleID, TDeliveryKind Store);

// What the counter asks in free sale for a pack of a lot with LotPrice. SalePriceAt also counts the
// promotions of that moment.
Currency UsualSalePrice(const TArticle& Article, Currency LotPrice);
Currency SalePriceAt(const QDateTime& Moment, const TArticle& Article, Currency LotPrice);

// The fund's limits for a pack in one of its periods, or the present ones when PeriodID is -1. UseOld answers
// the figures from before the last update.
struct TNZOKPriceLimits {
    Currency MaxPrice;
    Currency MaxPatientPrice;
};
TNZOKPriceLimits GetNZOKPriceLimits(const QString& NZOKCode, int PeriodID = -1, bool UseOld = false);
Currency GetNZOKReimbursementByCode(const QString& NZOKCode, int PeriodID = -1, bool UseOld = false);

// The highest price before VAT at which a supplier may sell a medicine, from the ministry's base price.
Currency GetMaxDeliveryPrice(Currency BasePrice);
