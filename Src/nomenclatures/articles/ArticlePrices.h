#pragma once

#include "Platform/values/Currency.h"
#include "Src/core/documents/DeliveryKind.h"

#include <QDateTime>
#include <QString>

class TArticle;

// What is known about the prices of an article, without loading it.

struct TDeliveryPrices {
    Currency SupplierUnitPrice; // 0, like the other, when there was no delivery
    Currency SalePrice;
};

// Of the newest lot; dkConsignment asks for free sale and consignment together.
TDeliveryPrices GetArticleLastDeliveryPrices(int ArticleID, TDeliveryKind Store);
TDeliveryPrices GetArticleBeforeLastDeliveryPrices(int ArticleID, TDeliveryKind Store);

struct TDefaultSalePrices {
    Currency DirectSale;
    Currency NZOK;
};
TDefaultSalePrices GetArticleDefaultSalePrices(int ArticleID);
Currency GetArticleDefaultSalePrice(int ArticleID, TDeliveryKind Store); // free sale, else the fund's

// What the counter asks in free sale for a pack of a lot with that price: usually, and at a moment with what
// the promotions say then.
Currency UsualSalePrice(const TArticle& Article, Currency LotPrice);
Currency SalePriceAt(const QDateTime& Moment, const TArticle& Article, Currency LotPrice);

// What the fund allows and pays for a pack, in one of its periods or at present (PeriodID -1); UseOld asks
// for the figures before the last update.
struct TNZOKPriceLimits {
    Currency MaxPrice;
    Currency MaxPatientPrice;
};
TNZOKPriceLimits GetNZOKPriceLimits(const QString& NZOKCode, int PeriodID = -1, bool UseOld = false);
Currency GetNZOKReimbursementByCode(const QString& NZOKCode, int PeriodID = -1, bool UseOld = false);

// The highest price before VAT at which a supplier may sell a medicine, from the ministry's base price.
Currency GetMaxDeliveryPrice(Currency BasePrice);
