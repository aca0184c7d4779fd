#pragma once

#include "Library/DVObjectDataSet/ObjectList.h"
#include "Src/counter/document/InvoiceTotals.h"
#include "Src/counter/document/SaleDocument.h"
#include "Src/fiscal/documents/SaleDocumentKind.h"
#include "Src/sale/corrections/SaleCorrectionItem.h"
#include "Src/verification/packs/MissingPacks.h"

// A credit note: it corrects one stored sale of any kind, with a line for each of its lot parts. A storno is
// the same document. The note of an invoiced sale has a number in the series of invoices. A note is stored
// first and gets its storno receipt then, so that no money is paid out without a document.
//
//     TSaleCorrection Note;
//     Note.PrepareForSale(SaleID);
//     Note.Items[0].SetDeltaQuantity(-1);
//     Note.Save();
class TSaleCorrection : public TPublishedObject {
    Q_OBJECT

public:
    TSaleCorrection();

    int ID = -1; // -1 until the note is stored, and once it is deleted
    int UserID;
    int DocumentNo = 0;
    QDateTime DocumentDate = N18Now();
    QVariant InvoiceNo;
    QDateTime InvoiceDate;
    QString Remark;
    int SespaSaleCorTypeID = 0; // the reason, for the drug agency
    TN18Document N18Document;
    TObjectList<TSaleCorrectionItem> Items; // the grid can write DELTA_QUANTITY and DELTA_PRICE

    // Call one of these four first.
    void PrepareForSale(int SaleID);
    bool PrepareStorno(int SaleID); // prepares all that was not returned before; false when nothing is left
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
    // Supplied packs that nobody has scanned: what comes back without a scan is among these.
    QList<int> SuppliedPacksNotScanned() const;
    bool HasUnstoredPacks() const;
    void SavePacks();     // stores the packs alone, for a stored note
    void RegisterPacks(); // tells the verification system, after saving
    void TellOthers();    // tells services what has come back, once that is certain

    // Stores the note with stock and packs in one commit. Where nothing is returned or made cheaper, a new
    // note isn't stored and a stored one is deleted.
    void Save();
    void Delete();
    void SaveSespaInfo() const; // stores the reason alone, for a stored note

    bool NeedsReceipt() const;
    TReceiptSource Receipt(TFDStornoType Reason) const;
    void PrintIfInvoiced();

private:
    struct TEarlierNotes {
        int Count = 0;
        Currency Total, VAT; // as issued: below 0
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
    TEarlierNotes FEarlierNotes; // notes for the same sale, as they were when the lines were read
};

// Has a sale or an issue document taken from the lot after that moment?
bool HasLaterBatchMovements(int DeliveryItemID, const QDateTime& Moment);
