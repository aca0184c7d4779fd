#pragma once

#include "Platform/values/PublishedKind.h"
#include "Src/deliveries/document/DeliveryItem.h"
#include "Src/deliveries/payments/DeliveryPaymentType.h"
#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/verification/packs/MissingPacks.h"

#include <QSet>

#include <functional>

class TRecordTable;

// A goods receipt: a supplier's invoice with its lines, which are the lots of the stock.
//
//     TDelivery Delivery(dkNZOK);
//     Delivery.SetSUPPLIER_ID(SupplierID);
//     TDeliveryItem& Line = Delivery.AddItem(Article, Quantity);
//     Line.SALE_PRICE = Price;
//     Delivery.Save();
//
// Functions that write are a unit of work of their own, or join
// the caller's. When one fails, the delivery is as before.
class TDelivery : public TPublishedObject {
    Q_OBJECT
    PUBLISHED(int, ID, -1)
    PUBLISHED(int, DEL_TYPE_ID, -1)
    PUBLISHED(int, DOCUMENT_NO, -1) // a new delivery gets its number when it is stored
    PUBLISHED(QDateTime, DEL_DATE)
    PUBLISHED(int, USER_ID, -1)
    PUBLISHED(int, SUPPLIER_ID, -1)
    PUBLISHED(QString, INVOICE_NO)
    PUBLISHED(QDate, INVOICE_DATE)
    PUBLISHED(bool, IS_TAXED)
    PUBLISHED(double, SUPPLIER_DISCOUNT)
    PUBLISHED(bool, IS_REBATE)           // the lines' discounts are given back later
    PUBLISHED(QVariant, SPECIAL_FORM_NO) // for controlled drugs; null for other deliveries
    PUBLISHED(QDate, SPECIAL_FORM_DATE)
    PUBLISHED(QString, REMARK)
    PUBLISHED(Currency, TOTAL_BUY_PRICE)
    PUBLISHED(Currency, TOTAL_BUY_PRICE_VAT)
    PUBLISHED(Currency, REBATE_AMOUNT)
    PUBLISHED(QDate, PAYMENT_DATE)
    PUBLISHED_KIND(TDeliveryPaymentType, PAYMENT_TYPE_ID, dpCash)

public:
    explicit TDelivery(TDeliveryKind Kind = dkFreeSale);
    void SetPAYMENT_TYPE_ID(TDeliveryPaymentType Type) { Publish(FPAYMENT_TYPE_ID, Type); }

    std::vector<TDeliveryItem> Items;
    QString SupplierName;
    bool ItemsChanged = false; // the totals no longer fit the lines; saving adds up new ones
    bool NotForSaleByDefault = false;
    bool ReturnToEditor = false; // the user has asked for it in the finish dialog

    TDeliveryKind DeliveryKind() const { return KindOfStore(DEL_TYPE_ID()); }
    bool IsNZOK() const { return DeliveryKind() == dkNZOK; }
    bool IsNew() const { return ID() < 0; }
    virtual bool IsAutomatic() const { return false; } // true when it was read from a supplier's file

    void Clear();                          // begins a new delivery of the same kind
    void LoadByID(int ID);                 // loads the header alone
    void LoadByDocumentNo(int DocumentNo); // searches within the kind; loads the lines, too

    // The quantity is in packs, the shelf the article's. The caller sets the prices.
    TDeliveryItem& AddItem(const TArticle& Article, int Quantity);

    void RecalcTotals();
    Currency GetRebateAmount() const;
    bool HasNotForSaleItems() const;
    bool HasPayments() const;
    bool HasEMVSProductItems() const;

    TMissingPacks GetMissingEMVSPacks() const;

    // Saves the header, and the lines with their check marks and packs. False for a delivery without lines: a
    // new one is not stored, and a stored one is deleted.
    bool Save();
    void RefuseDayAfterFirstMove(QDate Day) const; // for a stored delivery
    // Puts back removed lines from which goods were taken: they can't go. Answers whether there were any.
    bool GiveBackLinesThatWentOn();
    void UpdatePaymentData(); // stores what the finish dialog changes
    void ReleaseNotForSaleItems(int UserID, const QString& Remark);
    void NoteRelease(int UserID, const QString& Remark) const; // in a unit of work; an earlier note stays

    // The ID of the newest delivery with this invoice; 0 when there is none. Zeros before the number don't
    // count: files write them, and people don't.
    static int NewestOfInvoice(const QString& InvoiceNo, int SupplierID, int ExceptID = -1);
    static bool InvoiceNoExists(const QString& InvoiceNo, int SupplierID)
    {
        return NewestOfInvoice(InvoiceNo, SupplierID) > 0;
    }

    // Writes and reads the file from which an unfinished delivery
    // is resumed, with the lines as an editor holds them.
    void WriteRecoverFile(const QString& FileName, const std::vector<TDeliveryItem>& Lines) const;
    void ReadRecoverFile(const QString& FileName);

    // Stores check marks and scanned packs of the editor,
    // also when the user gives up what he has typed there.
    void KeepChecksAndPacks(const std::vector<TDeliveryItem>& Lines);

private:
    static const TRecordTable& Table();
    void Change(const std::function<void()>& Work);
    void LoadItems();
    void CheckItemsMayMove() const;
    void CheckMeasureFactors();
    bool Insert();
    bool Update();
    void StoreItems();
    void SaveItemChecks() const;
    void SaveEMVSInfo();
    static void PassHeader(auto& Stream, auto& Delivery);

    QSet<int> FKnownItems; // stored lines that this object has held; those missing in Items were removed
};
