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

// A published property that only the program changes: setting it leaves the object unmodified.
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
    bool AddsWalkInCustomer = false; // a name typed over the walk-in customer's makes a new customer

    TDeliveryKind Store() const { return SaleType == stFundSale ? dkNZOK : dkFreeSale; }
};

// What retail sales, sales of controlled drugs and the fund's prescriptions have in common: the row of SALE,
// the people, the fiscal record, and all that can be asked of the lines without a price. A kind of sale adds
// its prices and its own tables; Src/counter/saving stores, cancels and invoices every one of them.
class TSaleDocument : public TPublishedObject {
    Q_OBJECT
    UNTRACKED(int, ID, -1)         // -1 until the sale is stored
    UNTRACKED(int, DocumentNo, -1) // -1 until the sale is numbered
    UNTRACKED(int, UserID, -1)
    UNTRACKED(bool, IsTaxed)
    PUBLISHED_KIND(TDiscountMethod, DiscountMethod, dmMathematical)
    UNTRACKED(int, Rounding) // bits of ESaleRounding
    PUBLISHED(QDateTime, SaleDate)
    PUBLISHED(bool, IsTicketPrinted)
    PUBLISHED(QVariant, InvoiceNo) // null without an invoice
    PUBLISHED(QDateTime, InvoiceDate)
    PUBLISHED_WITH_RULE(double, Discount) // of the whole sale, in per cent
    PUBLISHED_KIND(TPaymentType, PaymentType, ptCash)
    PUBLISHED(QDate, PaymentDate) // the day on which payment is due
    PUBLISHED(QString, PfizerCustomerCard)
    PUBLISHED(QString, MerzCustomerCard)

public:
    TCustomer Customer;
    TDoctor Doctor; // ID is -1 without a doctor
    TN18Document N18Document;
    bool IsCreatedNew = true;           // made here, not loaded; storing leaves this true
    bool HasCorrection = false;         // there is a credit note for the sale
    bool UseSaveTimeAsSaleDate = false; // a new sale is dated when it is stored
    QDate InvoiceDayAhead; // an invoice date that is still to come, and that the user has confirmed
    // Drawn at random for a new sale and stored with it. Whoever finds this
    // key in the database knows that an interrupted save went through. An ID
    // wouldn't tell: after a restore from a backup another sale may get it.
    qint64 EntryKey = 0;

    void SetDiscountMethod(TDiscountMethod Method) { FDiscountMethod = Method; } // the discounts stay
    void SetPaymentType(TPaymentType Type) { Publish(FPaymentType, Type); }

    bool IsNew() const { return FID < 0; }
    // Dates the sale now. Midnight may have passed since it was begun: the days for paying stay as many as
    // they were, and in a new year the prescription gets one of that year's numbers.
    void DateNow();
    virtual void SetDiscount(const double& Percent); // 0 to 100; the sign is dropped
    // Changes the method and turns the discounts into other percents, so that the customer pays the same.
    // Raises when the new method has none that gives the same.
    virtual void ChangeDiscountMethod(TDiscountMethod Method);
    QString PaymentTypeName() const;
    QString CustomerCard(TCardProgramme Programme) const;
    void SetCustomerCard(TCardProgramme Programme, const QString& Number);
    bool HasCard() const; // the customer has a card of a programme in which the pharmacy takes part

    // Two tills may have a sale open. Whoever writes anything of a sale also
    // writes its row in SALE, so that the other till notices: a window with
    // changes of its own is refused, one without takes over what is stored now.
    void RefuseRivals() const;        // call it in the unit that saves a stored sale
    void KnowStoredRows();            // call it at the end of a unit in which this window has written
    bool FollowOthers();              // for a document without changes; false when there is nothing new
    void NoteReceipt(bool IsPrinted); // leaves nothing to be saved: the database knows it already

    // The ID under which a new sale will be stored, for others that must name it before; drawn once.
    int ReserveID();
    int ReservedID() const { return FReservedID; } // -1 when nobody has been told an ID

    virtual TSaleTraits Traits() const = 0;
    virtual QList<TSaleLine*> Lines() const = 0; // the lines that have an article
    virtual Currency GetTotalPrice() const = 0;  // what the customer pays
    virtual Currency GetTotalPriceNoVAT() const = 0;
    virtual Currency WithSaleDiscount(Currency Amount) const = 0; // in cents, rounded as the kind does it
    virtual TReceiptSource Receipt() const = 0;
    virtual void StoreOwnHeader(bool IsNew) = 0; // stores its own tables, after the row of SALE
    // Distributes a line anew when one of its lots has run
    // short. False gives the save up; the line may be gone then.
    virtual bool Redistribute(TSaleLine& Line) = 0;

    TReceiptInvoice ReceiptInvoice() const; // for an invoice that the cash register prints

    bool HasZeroVATItems() const;
    bool HasTaxedItems() const;

    bool HasCardItems(TCardProgramme Programme) const;
    Currency TotalCardDiscountSum(TCardProgramme Programme) const;
    TSaleLine* FindCardItemWithPartialPacks(TCardProgramme Programme) const; // the last such line, or null

    bool HasEMVSItems() const;
    bool HasFailedEMVSPacks() const;

    // The messages that name these articles; empty when there are none.
    QString InventorisedArticlesMessage() const;
    QString CentrallyLockedArticlesMessage() const;

protected:
    TSaleDocument();

    void SetDiscountAsIs(double Percent) { Publish(FDiscount, Percent); }
    // The discount that takes off by the given method as much as Percent does by the present one.
    double DiscountBy(TDiscountMethod Method, double Percent) const;
    void DrawEntryKey();
    void ClearDocument(); // begins a new sale of the current user, now; customer and doctor stay
    // Loads the row of SALE, the customer and the fiscal record. Raises when there is no such sale.
    void LoadDocument(int ID);
    // Loads packs, substitutions and cards, once the kind has made its lines and parts from SALE_ITEM.
    void LoadLineDetails();
    TReceiptSource ReceiptHeader(EReceiptKind Kind) const; // all but the lines

private:
    // Replaces all that the document holds, also what an attempt that failed has left.
    virtual void LoadAgain(int SaleID) = 0;
    virtual void NumberForNewYear() = 0;
    void LoadCard(TCardProgramme Programme);
    void SeeStoredRows();

    int FReservedID = -1;
    TSeenRows FStoredRows;
};
