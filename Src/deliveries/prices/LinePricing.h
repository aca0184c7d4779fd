#pragma once

#include "Src/deliveries/prices/DeliveryPrices.h"

#include <QStringList>

// The five prices of a line that is typed in. The user may give any of them, and the others follow.
class TLinePricing : public TDeliveryPriceCalculation {
public:
    using TDeliveryPriceCalculation::TDeliveryPriceCalculation;

    void TakeSupplierPrice(double Price);
    void TakeDiscount(double Percent); // a rebate lowers the prices only where the settings say so
    void TakeBuyPrice(double Price);
    void TakeOverrate(double Percent);
    void TakeSalePrice(double Price);

    // Of the article or its group, the supplier or the producer, in the order of the settings; 0 when none
    // has one.
    double DefaultOverrate() const;

    QStringList Warnings() const; // what the user may accept

protected:
    enum { OfArticle = 1, OfSupplier, OfProducer };
    double SourceOverrate(int Source) const;

private:
    void ProposeOverrate();
    void ProposeOverrateIfDue();
};
