#pragma once

#include "Src/deliveries/prices/DeliveryPrices.h"

#include <QStringList>

// The five prices of a line that is typed in. The user may give any of them, and the others follow.
class TLinePricing : public TDeliveryPriceCalculation {
public:
    using TDeliveryPriceCalculation::TDeliveryPriceCalculation;

    void TakeSupplierPrice(double Price);
    void TakeDiscount(double Percent); // a rebate lowers the prices only where the settings say that it does
    void TakeBuyPrice(double Price);
    void TakeOverrate(double Percent);
    void TakeSalePrice(double Price);
    void TakeVAT(double Percent); // the sale price stays

    // The overrate of the article or its group, the supplier or the producer, in the order of the settings. 0
    // when none of them has one.
    double DefaultOverrate() const;

    QStringList Warnings() const; // reasons against the prices, which the user may accept all the same

protected:
    enum { OfArticle = 1, OfSupplier, OfProducer };
    double SourceOverrate(int Source) const;

private:
    void ProposeOverrate();
    void ProposeOverrateIfDue();
};
