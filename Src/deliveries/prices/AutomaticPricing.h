#pragma once

#include "Src/deliveries/prices/LinePricing.h"

// Where the sale price of a line has come from.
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
// that they bring, an overrate, the last price, the article's default, or the supplier's price.
class TAutomaticPricing : public TLinePricing {
public:
    explicit TAutomaticPricing(const TDelivery& Delivery);

    bool BuyPriceHasVAT = false;   // in suppliers' files it hasn't
    bool KeepsGivenPrices = false; // whatever source the settings name

    bool TakesPricesFromFile() const;

    // The lot comes with its three prices for a pack, and leaves with VAT, discount, overrate and sale price.
    // Afterwards the limits can be asked for it.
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
