#pragma once

#include "Src/counter/document/Lots.h"
#include "Src/sale/model/FreeSalePart.h"

class TSale;
class TSaleItem;

// What a line of a retail sale takes from one lot, and the place where the money of the sale is worked out.
// Quantity, price, discount and total hang together: setting one renews the total under the pharmacy's rules
// (discount method, roundings, the lowest price, card programmes). Values out of bounds are bounded, never
// refused.
class TDeliverySale : public TFreeSalePart {
public:
    explicit TDeliverySale(TSaleItem& Line) : FLine(&Line) {}
    TDeliverySale(TSaleItem& Line, const TDeliverySale& Other) : TDeliverySale(Other) { FLine = &Line; }

    double VAT = 20;
    double OwnDiscount = 0; // before AddDiscount

    // Of the lot, to be shown and printed.
    int DocumentNo = 0; // of the delivery
    QString Supplier;
    QString InvoiceNo;
    QDate InvoiceDate;
    Currency BuyPrice;
    Currency SupplierUnitPriceVAT;
    void SetLot(const TLot& Lot);

    // Of a veteran's prescription; diagnosis and period are the line's.
    int PrescribedQuantity = 0;
    Currency UnitReimbPrice;

    TSaleItem& SaleItem() const { return *FLine; }
    QString GetQuantityVisual() const;

    Currency UnitSalePrice() const { return FUnitSalePrice; } // of a pack
    double Discount() const { return FDiscount; }
    Currency TotalPrice() const { return FTotalPrice; } // to four decimals
    void SetGivenQuantity(int Quantity);                // the line's quantity is the caller's business
    void SetUnitSalePrice(Currency Price);
    void SetOfferedPrice(Currency LotPrice); // unless a promotion or the article has a price of its own
    void SetDiscount(double Percent);
    void AddDiscount(double Percent);     // the sale's additional one
    void TakeDiscountOff(double Percent); // as much of it as the lowest price had let through
    // A discount below zero may go into the price as a markup. Terms of another customer, or the same ones
    // once more, begin with the price without it.
    double Markup() const { return FMarkup; }
    void TakeMarkupOff();
    void SetTotalPrice(Currency Amount);  // by way of the discount
    void EnsureMinimumTotal();            // a cent

    Currency TotalAt(Currency PackPrice, int Quantity) const override;
    Currency GetTotalPriceNoDiscount() const;
    Currency GetTotalPriceWithSaleDiscount() const;
    Currency GetUnitPriceWithDiscount() const;
    Currency ChargedPrice() const { return Charged(FUnitSalePrice); } // of a pack
    void SetChargedPrice(Currency Price);                             // by way of the discount, to the cent
    Currency GetMinimumUnitPrice() const;
    Currency GetMinimumTotal() const;
    double GetOverratePercent() const; // above that minimum

    void ApplyCard(); // the terms of the line's, in place of earlier ones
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
    double FMarkup = 0; // per cent, as a discount
    Currency FPriceBeforeMarkup;
};
