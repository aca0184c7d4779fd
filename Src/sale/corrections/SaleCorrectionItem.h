#pragma once

#include "Src/counter/document/SaleLine.h"

class TSaleCorrection;

// What a credit note does to one lot part of its sale: it takes goods back, or makes those that the customer
// keeps cheaper; never both. Quantities are atomic units, prices those of a pack with VAT, and whatever is
// credited is below 0.
class TSaleCorrectionItem {
public:
    TSaleCorrectionItem(TSaleCorrection& Owner, const TSaleLine& Line, const TLotPart& Part)
        : Line(Line), Part(Part), FOwner(Owner)
    {}

    const TSaleLine& Line;
    const TLotPart& Part;
    int ID = -1;      // -1 while the line is not stored
    int Quantity = 0; // what other credit notes have left to the customer
    // What the earlier notes alone have left to the customer and taken off the price. Later notes change no
    // amount of this one.
    int QuantityBefore = 0;
    Currency EarlierDeltaPrice;
    TEMVSSaleCorItemInfo Packs;

    int DeltaQuantity() const { return FDeltaQuantity; }
    Currency DeltaPrice() const { return FDeltaPrice; }
    bool HasDelta() const { return FDeltaQuantity != 0 || !FDeltaPrice.IsZero(); }
    void SetDeltaQuantity(int Value); // both deltas are kept between 0 and all that can be credited
    void SetDeltaPrice(Currency Value);

    int CreditedQuantity() const { return FDeltaQuantity < 0 ? -FDeltaQuantity : QuantityBefore; }
    QString MeasureName() const { return Line.Article.AtomicMeasureName(); }

    // Quantities are written as the sale counted them: "-1/7" takes back a pack and seven tablets. On a
    // prescription they count tablets.
    QString CountedName() const;
    QString QuantityText(int Units) const;
    int ParseDelta(const QString& Text) const; // raises a sentence when the text is no quantity

    Currency UnitSalePrice() const { return Part.Row().UnitSalePrice + EarlierDeltaPrice; }
    Currency TotalDeltaPrice() const;      // before any discount
    Currency GetTotalWithDiscount() const; // the line's total, in cents

    int GetRequiredPacks() const;
    bool LacksPacks() const;
    QString EMVSBarcodesInfo() const;
    int EMVSBarcodesStatus() const;

    // The deltas as the database has them.
    int StoredDeltaQuantity = 0;
    Currency StoredDeltaPrice;
    Currency GetStoredTotal() const;

private:
    int CountedMeasureID() const;
    Currency TotalOf(int DeltaQuantity, Currency DeltaPrice) const;

    TSaleCorrection& FOwner;
    int FDeltaQuantity = 0;
    Currency FDeltaPrice;
};
