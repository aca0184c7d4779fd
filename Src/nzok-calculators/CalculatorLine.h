#pragma once

#include "Src/counter/document/SaleLine.h"
#include "Src/nzok-prescriptions/model/FundArithmetic.h"

class TFundCalculation;

// A medicine in a calculator: a quantity, the price of a pack and a discount,
// from which the shares of fund and patient follow as they do in a
// prescription. The line takes from no lot: a lot can only suggest the price.
class TCalculatorLine : public TSaleLine {
public:
    explicit TCalculatorLine(const TFundCalculation& Calc) : FCalc(Calc) {}

    Currency UnitSalePrice;        // in cents
    double Discount = 0;           // per cent of the patient's share
    Currency SupplierUnitPriceVAT; // the price of the lot that suggested the line's
    QString WarningMessage;        // about the price
    QSet<int> ScannedPacks;        // in its quantity already, verified or not

    void Clear();
    void SetArticle(int ArticleID); // makes it one pack without a price yet, with the fund's data of today
    void ReloadArticle();
    void SetDefaultUnitSalePrice(); // does nothing when the line has a price

    int Quantity() const { return FWhole.GivenQuantity(); } // in atomic units
    void SetQuantity(int Quantity) { FWhole.SetQuantity(Quantity); }
    void SetDiscount(double Percent);   // 0 to 100, with two decimals; the sign is dropped
    void SetTotalPrice(Currency Total); // changes the price of a pack; the discount is taken off that again

    // These ask about a price beyond the fund's limits. False when the user keeps it.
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

// The quantity that the pharmacy may give: whole packs when the article can't be divided, which the user is
// told. Raises when nothing is left.
int DivisibleQuantity(const TArticle& Article, int Quantity);
