#pragma once

#include "Platform/values/Currency.h"
#include "Src/settings/AppGeneralOptions.h"

class TArticle;
class TDelivery;
struct TDeliveryItem;

constexpr double LargestTypedAmount = 9999999.99; // anything larger is a barcode in the wrong box

double Round2(double Value); // half away from zero

enum TPriceStep { CalcBuyPrice = 1, CalcOverrate = 2, CalcSalePrice = 4 };

// From the price on a supplier's invoice to the sale price, and the limits that the state sets on both.
// Prices are for a pack; 20 means 20 %.
//
//     TDeliveryPriceCalculation Prices(Delivery);
//     Prices.SetArticle(Article);
//     Prices.SupplierUnitPrice = 10;
//     Prices.Calculate(CalcBuyPrice | CalcOverrate | CalcSalePrice);
//     Prices.WriteTo(Line);
//
// It keeps references to delivery and article.
class TDeliveryPriceCalculation {
public:
    explicit TDeliveryPriceCalculation(const TDelivery& Delivery); // takes over its terms

    bool SupplierTaxed;
    bool DiscountMultiply; // prices are multiplied by 1 - discount; otherwise divided by 1 + discount
    double DeliveryDiscount;
    bool PriceAsAutomatic; // prices follow the rules for lines of a supplier's file

    bool SalePriceFromBuyPrice = false; // the overrate counts from the buy price, whatever the settings say

    double VAT = 20;
    double MinistryBasePrice = 0; // 0 when the article has none
    // The fund's highest price: 0 when it has set none, -1 when the delivery isn't the fund's.
    double MaxPrice = -1;

    double SupplierUnitPrice = 0; // before discounts and VAT
    double LineDiscount = 0;
    double BuyPrice = 0;
    double Overrate = 0;
    double SalePrice = 0;

    void SetArticle(const TArticle& Article); // takes the article's rate and limits; the prices stay
    void ResetValues();                       // clears the five prices
    void ReadFrom(const TDeliveryItem& Line); // a stored line also brings its VAT
    void WriteTo(TDeliveryItem& Line) const; // writes VAT and prices, rounded as lots keep them

    // Proposes an overrate only when it is 0. An overrate that was there, and any in the fund's deliveries,
    // follows from the sale price afterwards.
    void Calculate(int Steps);

    double BuyPriceFromSupplierPrice() const;
    double SupplierPriceFromBuyPrice() const;
    double LineDiscountFromPrices() const;
    double ObtainPharmacyOverrate() const;
    double OverrateFromSalePrice() const;
    double SalePriceFromOverrate() const;
    double HardOverratePrice(double Price) const; // dear and fully paid medicines have rules of their own

    double EffectiveVAT() const { return SupplierTaxed ? VAT : 0; }
    double SupplierPriceWithVAT() const;
    double RoundedSalePrice() const { return Round2(SalePrice); }
    double MarginPercent() const;

    double MaxDeliveryPrice() const;
    double MaxSalePrice() const;
    double DefaultMaxSalePrice() const; // for an article that has no price of the ministry
    double MaxSalePriceOrDefault() const;
    bool SupplierPriceAboveMax() const;
    bool SalePriceAboveMax() const;
    double GetMaxBuyPriceLimit(int Group) const; // the price at which group 0, 1 or 2 of the overrates ends

protected:
    const TDelivery& Delivery() const { return FDelivery; }
    const TArticle& Article() const;

private:
    double OverrateBase() const;
    double WithSaleVAT(double Amount) const;
    double CappedForNZOK(double Price) const;
    double SourcePrice(EPriceSource Source) const;
    double SalePriceFromSource() const; // 0 when the settings name no source, or it has no price

    const TDelivery& FDelivery;
    const TArticle* FArticle = nullptr;
};

// Called when the delivery's discount or VAT has changed: works out new buy prices and overrates for the same
// sale prices. The lines are written when the delivery is saved.
void RepriceItems(TDelivery& Delivery);
