#pragma once

#include "Src/fiscal/documents/VoidLog.h"
#include "Src/fiscal/receipts/ReceiptSource.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/partners/cards/CardProgramme.h"
#include "Src/verification/packs/EMVSInfo.h"

struct TLot;

// The money of a lot part, with VAT.
struct TItemRow {
    Currency UnitSalePrice; // of a pack
    double Discount = 0;
    double VAT = 0;
    Currency Gross;           // what the customer would pay for it without any discount
    Currency Total;           // after the line's discount, before the sale's
    Currency CardDiscountSum; // what a card programme takes off the whole quantity
};

// What a line takes from one lot: a row of SALE_ITEM. Each kind of sale prices it in its own way.
class TLotPart {
public:
    virtual ~TLotPart() = default;

    int ID = -1; // -1 until the part is stored
    int DeliveryItemID = -1;
    QString ParcelNo;
    QDate ExpiryDate;
    double CardDiscount = 0;       // in per cent, by the line's card programme
    Currency ProgrammeDiscountSum; // what the card programme takes off the price of a pack

    int GivenQuantity() const { return FGivenQuantity; } // in atomic units

    virtual TItemRow Row() const = 0;
    // Stores the rows that the kind of sale keeps beside SALE_ITEM. IsNew: there are none yet.
    virtual void StoreOwnRows(bool /*IsNew*/) {}

protected:
    void SetLot(const TLot& Lot);

    int FGivenQuantity = 0;
};

// One article of a sale of any kind, with the lots that it comes from, the packs that were scanned for it,
// its card programme, and the prescribed article that it stands in for. It knows no prices.
class TSaleLine : public TPublishedObject {
    Q_OBJECT
    PUBLISHED_WITH_RULE(int, MeasureID, -1) // the measure in which the article is sold
    PUBLISHED(bool, IsStorned)              // a mark for the fund's reports; it returns no goods

    PUBLISHED(bool, IsSubstitution)
    PUBLISHED(int, SubstitutedArticleID, -1)
    PUBLISHED(QString, SubstitutedSequenceID, "0")
    PUBLISHED(QString, SubstitutionType, "G")
    PUBLISHED(QString, SubstitutionReason)

    Q_PROPERTY(QString EMVSBarcodesInfo READ EMVSBarcodesInfo)
    Q_PROPERTY(int EMVSBarcodesStatus READ EMVSBarcodesStatus)

public:
    TArticle Article; // has its measures; ID is -1 while the line is empty
    TEMVSSaleItemInfo EMVSInfo;
    TCardTerms Card;

    virtual QList<TLotPart*> Parts() const = 0;
    virtual Currency GetTotalPrice() const = 0;     // in cents, before the discount of the sale
    virtual QList<TVoidLine> VoidLines() const = 0; // what the void log keeps of the line

    bool HasArticle() const { return Article.ID() >= 0; }
    int AtomicFactor() const { return std::max(1, Article.AtomicMeasureFactor()); }
    int DistributedQuantity() const; // of all its parts
    bool HasPartialPacks() const;    // some lot gives only a part of a pack

    Currency PrintedTotal(const TLotPart& Part) const; // in cents; the last part makes up the line's total
    TReceiptLine ReceiptLine() const;                  // has neither quantity nor amounts yet

    void SetMeasureID(const int& ID);         // one of the article's measures, or -1
    TArticleMeasure Measure() const;          // has no name while the line has no measure
    QString QuantityText(int Quantity) const; // "2/5": first in the line's measure, then in smaller ones

    // Sells the line on a card's terms, also lots that join it later. Empty terms restore the price.
    virtual void SetCard(const TCardTerms& Terms) { Card = Terms; }
    bool IsCardItem(TCardProgramme Programme) const { return Card.Programme == Programme; }
    bool IsWithinMaxPackQuantity() const;
    Currency TotalCardDiscountSum() const;
    virtual double TotalCardDiscountPercent() const; // of the price that goods have without the card

    int EMVSBarcodesCount() const;
    int GivenPacksCount() const;               // of whole packs just their number, out of however many lots
    int TotalGivenDifferentPacksCount() const; // a pack that is begun counts, in each lot
    QString EMVSBarcodesInfo() const; // "1 / 2"; empty, and the status -1, when packs aren't verified
    int EMVSBarcodesStatus() const;

protected:
    void ClearLine();
    void AssignLine(const TSaleLine& Other);
};
