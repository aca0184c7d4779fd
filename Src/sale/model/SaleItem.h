#pragma once

#include "Library/DVObjectDataSet/ObjectList.h"
#include "Src/sale/model/DeliverySale.h"

// How a workstation sells. The values are those of its setting DirectSaleType.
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
    PUBLISHED(int, Period)   // a veteran's days of therapy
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

    // These three are set by RefreshQuantityLeft.
    int QuantityLeft = 0;
    int QuantityLeftNZOK = 0;
    Currency AvgUnitSalePrice;

    // The named lot, or what the user chose in the dialog, did not cover the quantity.
    bool NotDistributed = false;
    // These two are marks of the editor.
    int ExpiryWarningState = 0;
    ELimitAnswer GeneralTOLimitWarningState = ELimitAnswer::NotAsked;

    TSale& Sale() const { return *FSale; }
    void Clear();
    void Assign(const TSaleItem& Other);
    // Makes it an empty line of the article, in packs; false when there is no such article.
    bool SetArticle(int ArticleID);
    void RefreshQuantityLeft();

    QString QuantityVisual() const { return QuantityText(Quantity()); }
    QString QuantityLeftVisual() const { return QuantityText(QuantityLeft); }
    QString QuantityLeftNZOKVisual() const { return QuantityText(QuantityLeftNZOK); }
    int ParseQuantity(const QString& Text) const; // raises a sentence when the text is no quantity
    void SetQuantityVisual(const QString& Text);
    void SetQuantityInMeasure(int Count, int MeasureID);
    void ChangeMeasure(int MeasureID); // keeps the number that the user sees

    // Distributes the quantity over the lots: only over the given one, or over all, by itself or in the
    // dialog, as the workstation is set. Too little stock cuts the quantity. False when the user gave up or
    // the lots didn't suffice.
    bool DistributeQuantity(int DeliveryItemID = -1);
    bool DistributeAutomatically(int DeliveryItemID = -1);
    bool DistributeWithDialog();

    QList<TLotPart*> Parts() const override;
    TDeliverySale& AddDeliverySale();
    TDeliverySale* FindDeliverySale(int DeliveryItemID) const;
    double SaleVAT() const; // the article's VAT, or 0 in a sale that is not taxed

    Currency GetTotalPrice() const override;
    Currency GetTotalPriceNotRounded() const;
    Currency TotalPriceNoDiscount() const;
    Currency UnitPriceWithPosDiscount() const;
    Currency PatientTotalPrice() const; // after the discount of the sale
    Currency RZOKTotalPrice() const;    // what the patient leaves of the full price
    void EnsureMinimumTotal();          // raises a total below a cent to a cent

    double GetDiscount() const; // the discount of the first part
    void SetDiscount(double Percent);
    double CalculateDefaultDiscount() const; // from promotion, pharmacy, article, group, customer and card
    bool IsSaleDiscountIgnored() const;      // the quantity is too small for a discount
    void ApplyIgnoredSaleDiscount();

    void SetCard(const TCardTerms& Terms) override;

    QList<TVoidLine> VoidLines() const override;
    void WriteToStream(TDVWriter& Writer) const;
    void ReadFromStream(TDVReader& Reader);

private:
    TSale* FSale;
};
