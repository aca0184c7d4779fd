#pragma once

#include "Src/counter/document/SaleLine.h"
#include "Src/nzok-prescriptions/model/FundArithmetic.h"

class TFundCalculation;

// A medicine in a calculator: a quantity, the price of a pack and a discount, from which the shares of fund
// and patient follow as they do in a prescription. It takes from no lot; a lot may only suggest the price.
class TCalculatorLine : public TSaleLine {
public:
    explicit TCalculatorLine(const TFundCalculation& Calc) : FCalc(Calc) {}

    Currency UnitSalePrice;        // in cents
    double Discount = 0;           // per cent of the patient's share
    Currency SupplierUnitPriceVAT; // of the lot that gave the price
    QString WarningMessage;        // about the price
    QSet<int> ScannedPacks;        // in its quantity already, verified or not

    void Clear();
    void SetArticle(int ArticleID); // one pack without a price yet, with the fund's data of today
    void ReloadArticle();
    void SetDefaultUnitSalePrice(); // unless it has one

    int Quantity() const { return FWhole.GivenQuantity(); } // in atomic units
    void SetQuantity(int Quantity) { FWhole.SetQuantity(Quantity); }
    void SetDiscount(double Percent);   // 0 to 100, to two decimals; the sign is dropped
    void SetTotalPrice(Currency Total); // by way of the price of a pack; the discount comes off it again

    // The fund's bounds, each with its question. False: the user keeps a price outside.
    bool CheckPriceAboveReimbursement();
    bool CheckPriceBelowMaximum();

    Currency UnitReimbursationPrice() const; // never above the price
    TFundShares Shares() const;
    Currency TotalPrice() const { return Shares().Patient + Shares().Reimbursation; }

    QList<TLotPart*> Parts() const override { return {&FWhole}; }
    Currency GetTotalPrice() const override { return Shares().Patient; }
    QList<TVoidLine> VoidLines() const override;

private:
    class TWhole : public TLotPart {
    public:
        explicit TWhole(const TCalculatorLine& Line) : FLine(Line) {}
        void SetQuantity(int Quantity) { FGivenQuantity = Quantity; }
        TItemRow Row() const override;

    private:
        const TCalculatorLine& FLine;
    };

    Currency PriceOfLot();

    const TFundCalculation& FCalc;
    mutable TWhole FWhole{*this};
};

// What the fund lets the pharmacy give of it: whole packs of what can't be divided, and the user is told.
// Raises when that is nothing.
int DivisibleQuantity(const TArticle& Article, int Quantity);
