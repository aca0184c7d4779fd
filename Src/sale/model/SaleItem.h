#pragma once

#include "Library/DVObjectDataSet/ObjectList.h"
#include "Src/sale/model/DeliverySale.h"

// How a workstation sells: its setting DirectSaleType.
enum TDirectSaleType { dstStandard, dstAutomaticLots, dstChooseLots, dstTextMode };

// What the user wants where the sale's discount takes a line below its lowest price.
enum class ELimitAnswer { NotAsked, KeepDiscount, LowerDiscount };

// A line of a retail sale: an article in one of its measures. It holds no price; its quantity is distributed
// over lots, and its money is the sum of those parts.
//
//     Line.SetArticle(ArticleID);
//     Line.SetQuantityVisual("2");
//     if (Line.DistributeQuantity())
//         Line.SetDiscount(Line.CalculateDefaultDiscount());
class TSaleItem : public TSaleLine {
    Q_OBJECT
    PUBLISHED(int, Quantity) // in atomic units
    PUBLISHED(QString, MKB)  // a veteran's diagnosis
    PUBLISHED(int, Period)   // and his days of therapy
    Q_PROPERTY(QString QuantityVisual READ QuantityVisual WRITE SetQuantityVisual)
    Q_PROPERTY(QString QuantityLeftVisual READ QuantityLeftVisual)
    Q_PROPERTY(QString QuantityLeftNZOKVisual READ QuantityLeftNZOKVisual)
    Q_PROPERTY(Currency TotalPriceNoDiscount READ TotalPriceNoDiscount)
    Q_PROPERTY(Currency UnitPriceWithPosDiscount READ UnitPriceWithPosDiscount)
    Q_PROPERTY(Currency PatientTotalPrice READ PatientTotalPrice)
    Q_PROPERTY(Currency RZOKTotalPrice READ RZOKTotalPrice)

public:
    explicit TSaleItem(TSale& Sale);

    // The rows of the lots' grid; UNIT_PRICE, DISCOUNT and TOTAL_PRICE can be written.
    TObjectList<TDeliverySale> DeliverySales;

    // As RefreshQuantityLeft found them.
    int QuantityLeft = 0;
    int QuantityLeftNZOK = 0;
    Currency AvgUnitSalePrice;

    bool NotDistributed = false; // the lot that was named, or the dialog, did not cover the quantity
    // The editor's marks.
    int ExpiryWarningState = 0;
    ELimitAnswer GeneralTOLimitWarningState = ELimitAnswer::NotAsked;

    TSale& Sale() const { return *FSale; }
    void Clear();
    void Assign(const TSaleItem& Other);
    bool SetArticle(int ArticleID); // an empty line of it, in packs; false when there is no such article
    void RefreshQuantityLeft();

    QString QuantityVisual() const { return QuantityText(Quantity()); }
    QString QuantityLeftVisual() const { return QuantityText(QuantityLeft); }
    QString QuantityLeftNZOKVisual() const { return QuantityText(QuantityLeftNZOK); }
    int ParseQuantity(const QString& Text) const; // raises a sentence for what is no quantity
    void SetQuantityVisual(const QString& Text);
    void SetQuantityInMeasure(int Count, int MeasureID);
    void ChangeMeasure(int MeasureID); // the number that the user sees stays

    // Makes the parts follow the quantity, from the given lot alone, or from all: by itself or in the dialog,
    // as the workstation is set. False when that failed; too little stock cuts the quantity.
    bool DistributeQuantity(int DeliveryItemID = -1);
    bool DistributeAutomatically(int DeliveryItemID = -1);
    bool DistributeWithDialog();

    QList<TLotPart*> Parts() const override;
    TDeliverySale& AddDeliverySale();
    TDeliverySale* FindDeliverySale(int DeliveryItemID) const;
    double SaleVAT() const; // of its parts: the article's, or 0 in a sale that is not taxed

    Currency GetTotalPrice() const override;
    Currency GetTotalPriceNotRounded() const;
    Currency TotalPriceNoDiscount() const;
    Currency UnitPriceWithPosDiscount() const;
    Currency PatientTotalPrice() const; // after the discount of the sale
    Currency RZOKTotalPrice() const;    // the rest
    void EnsureMinimumTotal();          // a cent; a line that has it stays as it is

    double GetDiscount() const; // of its first part
    void SetDiscount(double Percent);
    double CalculateDefaultDiscount() const; // from promotion, pharmacy, article, group, customer and card
    bool IsSaleDiscountIgnored() const;      // too small a quantity for one
    void ApplyIgnoredSaleDiscount();

    void SetCard(const TCardTerms& Terms) override;

    QList<TVoidLine> VoidLines() const override;
    void WriteToStream(TDVWriter& Writer) const;
    void ReadFromStream(TDVReader& Reader);

private:
    TSale* FSale;
};
