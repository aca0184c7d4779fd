#pragma once

#include "Src/counter/document/Lots.h"
#include "Src/sale/model/FreeSalePart.h"

#include <list>

class TDataSet;
class TDrugSale;
class TDrugSaleItem;

// What a line of a controlled-drug sale takes from one lot. The part is sold at the price of its line.
class TDSDelivery : public TFreeSalePart {
public:
    TDSDelivery(const TDrugSaleItem& Line, const TLot& Lot);

    Currency UnitSalePrice; // for a pack of its lot; once stored, the price of the line

    void SetGivenQuantity(int Quantity) { FGivenQuantity = Quantity; }
    TItemRow Row() const override;
    Currency TotalAt(Currency PackPrice, int Quantity) const override;

private:
    const TDrugSaleItem* FLine;
};

// One of the three places on a special form. Unlike a retail line it has a single price, the average of its
// lots, and it always counts in the article's smallest unit.
//
//     Line.SetArticle(ArticleID);
//     Line.ChangeQuantity(20);
class TDrugSaleItem : public TSaleLine {
    Q_OBJECT
    PUBLISHED_WITH_RULE(double, Discount) // in per cent
    Q_PROPERTY(int AvailableQuantity READ AvailableQuantity)
    Q_PROPERTY(Currency UnitSalePrice READ UnitSalePrice)
    Q_PROPERTY(Currency Price READ GetTotalPrice WRITE SetPrice)

public:
    explicit TDrugSaleItem(TDrugSale& Sale) : FSale(Sale) {}

    void Clear();
    void SetArticle(int ArticleID);    // leaves the quantity open
    void AddStoredPart(TDataSet& Row); // reads a row of SALE_ITEM with its PARCEL
    QList<TLotPart*> Parts() const override;

    int Quantity() const { return DistributedQuantity(); }
    int AvailableQuantity() const { return FAvailableQuantity; } // as it was when the lots were last read

    // These take from the oldest lots, or let the user choose when the workstation is set so, and price the
    // line anew. False when there is too little, which the user has been told, or when he gave up. The line
    // is then as it was.
    bool ChangeQuantity(int Quantity);
    bool DistributeAnew(); // ignores the present distribution
    bool ChooseLots();     // lets the user choose, however the workstation is set
    void DropQuantity();   // gives back all that the line has taken

    Currency UnitSalePrice() const { return FUnitSalePrice; } // of a pack
    double VAT() const { return FVAT; }
    Currency Gross(int Quantity) const { return OfQuantity(FUnitSalePrice, Quantity); }
    Currency Charged(Currency PackPrice, int Quantity) const; // after the line's discount
    Currency OfQuantity(Currency PackPrice, int Quantity) const;
    Currency PriceNoDiscount() const { return Gross(Quantity()); }
    Currency GetTotalPrice() const override { return Charged(FUnitSalePrice, Quantity()); }
    void SetDiscount(const double& Percent);
    void SetPrice(Currency Amount); // changes the discount to reach this amount; raises when none gives it

    void SetCard(const TCardTerms& Terms) override;

    QList<TVoidLine> VoidLines() const override;

private:
    QList<TLot> LoadOwnLots(bool AsTaken);
    bool Distribute(int Quantity, bool KeepParts, bool ByUser);
    void GiveBack(int Quantity);
    void TakeLots(const QList<TLot>& Lots);
    void CalcUnitSalePriceFromLots();
    void Changed();

    TDrugSale& FSale;
    mutable std::list<TDSDelivery> FParts;
    int FAvailableQuantity = 0;
    Currency FUnitSalePrice;
    double FVAT = 0;
};
