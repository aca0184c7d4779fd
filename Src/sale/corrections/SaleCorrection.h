#pragma once

#include "Library/DVObjectDataSet/ObjectList.h"
#include "Src/counter/document/InvoiceTotals.h"
#include "Src/counter/document/SaleDocument.h"
#include "Src/fiscal/documents/SaleDocumentKind.h"
#include "Src/sale/corrections/SaleCorrectionItem.h"
#include "Src/verification/packs/MissingPacks.h"

// A credit note: it corrects one stored sale of any kind, with a line for each of its lot parts. A storno is
// the same document. That of an invoiced sale has a number in the series of invoices. It is stored first and
// gets its storno receipt then, so that no money is paid out without a document.
//
//     TSaleCorrection Note;
//     Note.PrepareForSale(SaleID);
//     Note.Items[0].SetDeltaQuantity(-1);
//     Note.Save();
class TSaleCorrection : public TPublishedObject {
    Q_OBJECT

public:
    TSaleCorrection();

    int ID = -1; // until it is stored, and when it is deleted
    int UserID;
    int DocumentNo = 0;
    QDateTime DocumentDate = N18Now();
    QVariant InvoiceNo;
    QDateTime InvoiceDate;
    QString Remark;
    int SespaSaleCorTypeID = 0; // why, for the drug agency
    TN18Document N18Document;
    TObjectList<TSaleCorrectionItem> Items; // the grid can write DELTA_QUANTITY and DELTA_PRICE

    // One of these comes first.
    void PrepareForSale(int SaleID);
    bool PrepareStorno(int SaleID); // without what is returned already; false when that is everything
    void Load(int DocumentNo);
    void LoadByID(int ID);

    bool IsNew() const { return ID < 0; }
    const TSaleDocument& Sale() const { return *FSale; }
    TSaleDocumentKind SaleKind() const { return FSaleKind; }
    bool IsOfPrescription() const { return FSaleKind == sdkPrescription; }
    bool BearsInvoiceNo() const { return !(IsNew() ? Sale().InvoiceNo() : InvoiceNo).isNull(); }
    bool HasDeltas() const;
    void StornoAll();

    Currency GetTotalDeltaPrice() const; // before any discount
    TInvoiceTotals Totals() const;
    Currency GetTotalWithDiscount() const { return Totals().Total; } // what the customer gets back

    TMissingPacks GetMissingPacks() const;
    QList<int> SuppliedPacksNotScanned() const; // what comes back without a scan is among these
    bool HasUnstoredPacks() const;
    void SavePacks();     // alone, of a stored one
    void RegisterPacks(); // with the verification system, after saving
    void TellOthers();    // what has come back, once it is certain

    // With stock and packs, in one commit. Without a delta a new one stores nothing and a stored one is
    // deleted.
    void Save();
    void Delete();
    void SaveSespaInfo() const; // alone, of a stored one

    bool NeedsReceipt() const;
    TReceiptSource Receipt(TFDStornoType Reason) const;
    void PrintIfInvoiced();

private:
    struct TEarlierNotes {
        int Count = 0;
        Currency Total, VAT; // as issued, below 0
        bool operator==(const TEarlierNotes&) const = default;
    };

    TEarlierNotes ReadEarlierNotes() const;
    void LoadSale(int SaleID);
    void LoadItems();
    bool ReturnsLastGoods() const;
    bool ReturnsWholeSale() const { return ReturnsLastGoods() && FEarlierNotes.Count == 0; }
    TReceiptSource ReceiptOver(Currency Total) const;
    bool FreesPrescriptionNo() const;
    void InsertHeader();
    void FollowStored(TSaleCorrectionItem& Item) const;
    void StoreIssuedAmounts() const;
    void StoreItem(TSaleCorrectionItem& Item);
    void RemoveItem(TSaleCorrectionItem& Item);
    void NoteRemoved(TSaleCorrectionItem& Item) const;

    std::unique_ptr<TSaleDocument> FSale;
    TSaleDocumentKind FSaleKind = sdkNone;
    TEarlierNotes FEarlierNotes; // of the same sale, as they were when the lines were read
};

// Has a sale or an issue document taken from the lot after that moment?
bool HasLaterBatchMovements(int DeliveryItemID, const QDateTime& Moment);
