#pragma once

#include "Src/counter/document/Lots.h"
#include "Src/sale/model/FreeSalePart.h"

class TSale;
class TSaleItem;

// What a line of a retail sale takes from one lot, and the place where the money of
// the sale is worked out. Quantity, price, discount and total hang together: setting
// one renews the total under the pharmacy's rules (discount method, roundings, the
// lowest price, card programmes). Values out of bounds are bounded, never refused.
class TDeliverySale : public TFreeSalePart {
public:
    explicit TDeliverySale(TSaleItem& Line) : FLine(&Line) {}
    TDeliverySale(TSaleItem& Line, const TDeliverySale& Other) : TDeliverySale(Other) { FLine = &Line; }

    double VAT = 20;
    double OwnDiscount = 0; // the part's discount without the sale's additional one

    // What is shown and printed of the lot.
    int DocumentNo = 0; // the delivery's number
    QString Supplier;
    QString InvoiceNo;
    QDate InvoiceDate;
    Currency BuyPrice;
    Currency SupplierUnitPriceVAT;
    void SetLot(const TLot& Lot);

    // Only for a veteran's prescription, whose diagnosis and period the line has.
    int PrescribedQuantity = 0;
    Currency UnitReimbPrice;

    TSaleItem& SaleItem() const { return *FLine; }
    QString GetQuantityVisual() const;

    Currency UnitSalePrice() const { return FUnitSalePrice; } // of a pack
    double Discount() const { return FDiscount; }
    Currency TotalPrice() const { return FTotalPrice; } // to four decimals
    void SetGivenQuantity(int Quantity);                // leaves the line's quantity as it is
    void SetUnitSalePrice(Currency Price);
    void SetOfferedPrice(Currency LotPrice); // a promotion or the article's own price comes first
    void SetDiscount(double Percent);
    void AddDiscount(double Percent);     // adds the sale's additional discount
    void TakeDiscountOff(double Percent); // takes off as much of it as the lowest price had let through
    // A discount below zero may go into the price as a markup. TakeMarkupOff comes before new terms, which
    // begin with the price without it.
    double Markup() const { return FMarkup; }
    void TakeMarkupOff();
    void SetTotalPrice(Currency Amount); // changes the discount to reach this total
    void EnsureMinimumTotal();           // raises a total below a cent to a cent

    Currency TotalAt(Currency PackPrice, int Quantity) const override;
    Currency GetTotalPriceNoDiscount() const;
    Currency GetTotalPriceWithSaleDiscount() const;
    Currency GetUnitPriceWithDiscount() const;
    Currency ChargedPrice() const { return Charged(FUnitSalePrice); } // of a pack
    void SetChargedPrice(Currency Price); // changes the discount to reach this price to the cent
    Currency GetMinimumUnitPrice() const;
    Currency GetMinimumTotal() const;
    double GetOverratePercent() const; // per cent that the total lies above the minimum

    void ApplyCard(); // applies the line's card terms in place of earlier ones
    Currency GetCardDiscountSum() const;

    TItemRow Row() const override;
    void StoreOwnRows(bool IsNew) override;
    TVoidLine VoidLine() const;

    void LoadFromQuery(TDataSet& Row);
    void WriteToStream(TDVWriter& Writer) const;
    void ReadFromStream(TDVReader& Reader);

private:
    const TSale& Sale() const;
    Currency OfQuantity(Currency PackPrice) const;
    Currency PriceAfter(Currency Price, double Percent) const;
    Currency Charged(Currency PackPrice) const;
    void RenewTotal() { FTotalPrice = TotalAt(FUnitSalePrice, GivenQuantity()); }
    double DiscountFor(double PackPrice) const;
    Currency MinimumAbove(bool BuyPriceIsBase) const;
    bool IsFreeOfPriceLimit() const;
    void KeepAboveMinimum();
    void MoveMarkupIntoPrice();
    static void PassRecord(auto& Stream, auto& Part);

    TSaleItem* FLine;
    Currency FUnitSalePrice;
    double FDiscount = 0;
    Currency FTotalPrice;
    double FMarkup = 0; // in per cent, below 0 like the discount that it was
    Currency FPriceBeforeMarkup;
};
