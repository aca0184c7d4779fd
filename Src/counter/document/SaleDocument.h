#pragma once

#include "Platform/values/PublishedKind.h"
#include "Src/core/database/SeenRows.h"
#include "Src/core/documents/DeliveryKind.h"
#include "Src/counter/document/SaleLine.h"
#include "Src/counter/document/SaleRounding.h"
#include "Src/customers/record/Customer.h"
#include "Src/fiscal/documents/N18Document.h"
#include "Src/fiscal/receipts/ReceiptSource.h"
#include "Src/nomenclatures/doctors/Doctor.h"

// A published property that is no change of the user's: setting it leaves the object unmodified.
#define UNTRACKED(Type, Name, ...)                                                                           \
    PUBLISHED_WITH_RULE(Type, Name, __VA_ARGS__)                                                             \
    void Set##Name(const Type& Value)                                                                        \
    {                                                                                                        \
        F##Name = Value;                                                                                     \
    }

enum TSaleType { stFreeSale = 1, stFundSale = 2 }; // each counts its own document numbers

// What sets a kind of sale apart where all are stored alike.
struct TSaleTraits {
    TSaleType SaleType = stFreeSale;
    bool IsDrugSale = false;
    bool AddsWalkInCustomer = false; // what was typed over the walk-in customer makes a new one

    TDeliveryKind Store() const { return SaleType == stFundSale ? dkNZOK : dkFreeSale; }
};

// What retail sales, sales of controlled drugs and the fund's prescriptions have in common: the row of SALE,
// the people, the fiscal record, and all that can be asked of the lines without a price. A kind of sale adds
// its prices and its own tables; Src/counter/saving stores, cancels and invoices every one of them.
class TSaleDocument : public TPublishedObject {
    Q_OBJECT
    UNTRACKED(int, ID, -1)         // until it is stored
    UNTRACKED(int, DocumentNo, -1) // the same
    UNTRACKED(int, UserID, -1)
    UNTRACKED(bool, IsTaxed)
    PUBLISHED_KIND(TDiscountMethod, DiscountMethod, dmMathematical)
    UNTRACKED(int, Rounding) // bits of ESaleRounding
    PUBLISHED(QDateTime, SaleDate)
    PUBLISHED(bool, IsTicketPrinted)
    PUBLISHED(QVariant, InvoiceNo) // null without an invoice
    PUBLISHED(QDateTime, InvoiceDate)
    PUBLISHED_WITH_RULE(double, Discount) // per cent, of the whole sale
    PUBLISHED_KIND(TPaymentType, PaymentType, ptCash)
    PUBLISHED(QDate, PaymentDate) // due
    PUBLISHED(QString, PfizerCustomerCard)
    PUBLISHED(QString, MerzCustomerCard)

public:
    TCustomer Customer;
    TDoctor Doctor; // ID -1: none
    TN18Document N18Document;
    bool IsCreatedNew = true;           // made here, not loaded; storing doesn't change that
    bool HasCorrection = false;         // a credit note
    bool UseSaveTimeAsSaleDate = false; // a new sale is dated when it is stored
    QDate InvoiceDayAhead;              // which the user has confirmed, though it is still to come
    // Drawn at random for a new sale and stored with it, so that whoever finds it knows that an interrupted
    // save went through. An ID wouldn't tell: a database restored from a backup gives it to another sale.
    qint64 EntryKey = 0;

    void SetDiscountMethod(TDiscountMethod Method) { FDiscountMethod = Method; } // no change of the user's
    void SetPaymentType(TPaymentType Type) { Publish(FPaymentType, Type); }

    bool IsNew() const { return FID < 0; }
    // The sale happens now. Midnight may have passed since it was begun: the days for paying stay as many as
    // they were, and in a new year its prescription gets one of that year's numbers.
    void DateNow();
    virtual void SetDiscount(const double& Percent); // 0 to 100; the sign is dropped
    // The customer pays what he did: the discounts become other percents. Raises where the new method has
    // none that gives the same.
    virtual void ChangeDiscountMethod(TDiscountMethod Method);
    QString PaymentTypeName() const;
    QString CustomerCard(TCardProgramme Programme) const;
    void SetCustomerCard(TCardProgramme Programme, const QString& Number);
    bool HasCard() const; // of a programme in which the pharmacy takes part

    // Two tills may have a sale open. Whoever writes anything of one passes its row in SALE, so that the
    // other notices: a window with changes of its own is refused, one without takes over what is stored now.
    void RefuseRivals() const;        // for the unit that saves a stored sale
    void KnowStoredRows();            // at the end of a unit in which this window has written itself
    bool FollowOthers();              // for a document without changes; false when there is nothing new
    void NoteReceipt(bool IsPrinted); // as the database knows it already, so it leaves nothing to be saved

    int ReserveID(); // under which a new sale will be stored, for what must name it before; drawn once
    int ReservedID() const { return FReservedID; } // -1: nobody has been told of one

    virtual TSaleTraits Traits() const = 0;
    virtual QList<TSaleLine*> Lines() const = 0; // those with an article
    virtual Currency GetTotalPrice() const = 0;  // what the customer pays
    virtual Currency GetTotalPriceNoVAT() const = 0;
    virtual Currency WithSaleDiscount(Currency Amount) const = 0; // in cents, rounded as the kind does it
    virtual TReceiptSource Receipt() const = 0;
    virtual void StoreOwnHeader(bool IsNew) = 0; // its own tables and numbers, after the row of SALE
    // A lot of the line has run short. False gives the save up; the line may be gone then.
    virtual bool Redistribute(TSaleLine& Line) = 0;

    TReceiptInvoice ReceiptInvoice() const; // for an invoice on the cash register

    bool HasZeroVATItems() const;
    bool HasTaxedItems() const;

    bool HasCardItems(TCardProgramme Programme) const;
    Currency TotalCardDiscountSum(TCardProgramme Programme) const;
    TSaleLine* FindCardItemWithPartialPacks(TCardProgramme Programme) const; // the last one

    bool HasEMVSItems() const;
    bool HasFailedEMVSPacks() const;

    // The message that names them; empty when there are none.
    QString InventorisedArticlesMessage() const;
    QString CentrallyLockedArticlesMessage() const;

protected:
    TSaleDocument();

    void SetDiscountAsIs(double Percent) { Publish(FDiscount, Percent); }
    double DiscountBy(TDiscountMethod Method, double Percent) const; // takes off as much as that one does now
    void DrawEntryKey();
    void ClearDocument(); // a new sale of the current user, now; customer and doctor stay
    // The row of SALE, the customer and the fiscal record. Raises when there is no such sale.
    void LoadDocument(int ID);
    // Packs, substitutions and cards, once the kind has made its lines and parts from SALE_ITEM.
    void LoadLineDetails();
    TReceiptSource ReceiptHeader(EReceiptKind Kind) const; // all but the lines

private:
    virtual void LoadAgain(int SaleID) = 0; // also over what an earlier try has left
    virtual void NumberForNewYear() = 0;
    void LoadCard(TCardProgramme Programme);
    void SeeStoredRows();

    int FReservedID = -1;
    TSeenRows FStoredRows;
};
