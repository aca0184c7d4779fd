#pragma once

#include "Src/deliveries/prices/LinePricing.h"

// How a line has got its sale price.
enum TPriceSourceType {
    psNone,
    psFile,
    psArticle,
    psGroup,
    psSupplier,
    psProducer,
    psLastPrice,
    psPriceGroups,
    psCappedByFile,
    psTyped,
    psDefaultPrice,
    psHardOverrate,
    psPrescriptionRules
};

// Prices lots that nobody types in, by the source that the settings name for the delivery's kind: the price
// that the lots bring, an overrate, the last price, the article's default, or the supplier's price.
class TAutomaticPricing : public TLinePricing {
public:
    explicit TAutomaticPricing(const TDelivery& Delivery);

    bool BuyPriceHasVAT = false;   // prices in suppliers' files don't include it
    bool KeepsGivenPrices = false; // lots keep the prices that they bring, whatever source the settings name

    bool TakesPricesFromFile() const;

    // Prices a lot that brings its three prices for a pack: it gets VAT, discount, overrate and sale price.
    // The limits can then be asked for this lot.
    TPriceSourceType CalculateItemPrices(TDeliveryItem& Lot, const TArticle& Article,
                                         bool IsPriceTyped = false);

private:
    EPriceSource PriceSource() const;
    void ChooseSalePrice(EPriceSource Source, bool IsPriceTyped);
    void Take(double Price, TPriceSourceType From);
    void PriceByOverrate();
    TPriceSourceType ChooseOverrate();
    void ApplySalePriceLimit();
    double LastSalePrice() const;

    double FSupplierOverrate = 0;
    double FFilePrice = 0;
    TPriceSourceType FFrom = psNone;
};
