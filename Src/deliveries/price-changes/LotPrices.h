#pragma once

#include "Platform/db/Query.h"
#include "Src/deliveries/document/Delivery.h"
#include "Src/deliveries/price-changes/SalePriceCorrection.h"
#include "Src/deliveries/prices/DeliveryPrices.h"
#include "Src/nomenclatures/articles/Article.h"

// A lot in stock that is given another sale price. Its buy price counts with the corrections of its delivery.
class TLotPrices {
public:
    explicit TLotPrices(int DeliveryItemID);

    const TDeliveryItem Lot; // as it was found
    TDelivery Delivery;
    TArticle Article;
    TDeliveryPriceCalculation Prices;

    void ReadArticle();
    void TakeSalePrice(double Price);
    void TakeOverrate(double Percent);

    // On the buy price; nothing while the overrate isn't a whole point above it.
    std::optional<double> RealOverrate() const;
    QStringList Warnings() const; // what the user may accept

    // Writes sale price and overrate, and what More does, into the lot, and a new price into the protocol.
    // What others have changed since it was found stays; where both have changed the price, it is refused.
    void Store(TSalePriceCorrection& Protocol,
               const std::function<void(TDeliveryItem& Lot)>& More = {}) const;
};

// What is left of an article, not yet opened. Its parameters are ARTICLE_ID and DELIVERY_TYPE_ID: 0 all, 1
// free sale and consignment, 2 the fund.
std::unique_ptr<TQuery> CreateLotsInStockQuery();

// What the user may accept of that price, with the names of the goods.
QStringList SalePriceWarnings(const QList<int>& Lots, Currency Price);

// Each lot by itself: those that fail keep their prices, and are named in one failure at the end.
void ChangeLotsSalePrice(const QList<int>& Lots, Currency Price, TSalePriceCorrection& Correction,
                         const std::function<void(int Percent)>& OnProgress = {});

// For all that is left of the article in that store, with a protocol of its own.
void ChangeArticleSalePricesSilently(int ArticleID, Currency SalePrice, TDeliveryKind Store);
