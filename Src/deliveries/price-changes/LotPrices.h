#pragma once

#include "Platform/db/Query.h"
#include "Src/deliveries/document/Delivery.h"
#include "Src/deliveries/price-changes/SalePriceCorrection.h"
#include "Src/deliveries/prices/DeliveryPrices.h"
#include "Src/nomenclatures/articles/Article.h"

// A lot in stock that gets another sale price. Corrections of its delivery count in its buy price.
class TLotPrices {
public:
    explicit TLotPrices(int DeliveryItemID);

    const TDeliveryItem Lot; // as it was when this object was made
    TDelivery Delivery;
    TArticle Article;
    TDeliveryPriceCalculation Prices;

    void ReadArticle();
    void TakeSalePrice(double Price);
    void TakeOverrate(double Percent);

    // What the sale price really adds to the buy price, if
    // that is at least a whole point below the lot's overrate.
    std::optional<double> RealOverrate() const;
    QStringList Warnings() const; // reasons against the price, which the user may accept all the same

    // Writes sale price and overrate, and what More changes, into the lot, and a new price into the protocol.
    // What only others have changed meanwhile stays. Refused when they have changed the price, too.
    void Store(TSalePriceCorrection& Protocol,
               const std::function<void(TDeliveryItem& Lot)>& More = {}) const;
};

// Selects what is left of an article; the query is not yet opened. Its parameters are ARTICLE_ID and
// DELIVERY_TYPE_ID: 0 for all, 1 for free sale and consignment, 2 for the fund.
std::unique_ptr<TQuery> CreateLotsInStockQuery();

// Reasons against the price, with the names of the goods. The user may accept them.
QStringList SalePriceWarnings(const QList<int>& Lots, Currency Price);

// Changes each lot by itself. Those that fail keep their prices, and are named in one failure at the end.
void ChangeLotsSalePrice(const QList<int>& Lots, Currency Price, TSalePriceCorrection& Correction,
                         const std::function<void(int Percent)>& OnProgress = {});

// Changes all that is left of the article in that store, with a protocol of its own.
void ChangeArticleSalePricesSilently(int ArticleID, Currency SalePrice, TDeliveryKind Store);
