#pragma once

#include "Src/fiscal/receipts/PendingReceipt.h"

#include <optional>

// A row of PENDING_RECEIPT: committed before a receipt is opened, for a sale with the sale itself, and
// deleted by the commit that stores how it ended. A note that is still there tells of a power cut, or of a
// device that fell silent.
struct TReceiptNote {
    TN18DocumentType DocumentType = dtSale;
    int DocumentID = -1;                    // below 0 the document isn't stored, and neither is a note
    QString DeviceSerial = {};              // empty: an older register, which tells nothing
    QDateTime BegunAt = {};                 // when its receipt was begun
    std::optional<int> LastDocumentNo = {}; // of the device, before this receipt
    bool FreesPrescriptionNo = false;       // the storno frees the prescription's number
    bool IsOwn = true;                      // left by this workstation

    // False when the document has got its receipt meanwhile. Raises when another workstation is printing it.
    bool Write() const;

    // Stores the number and the marks in one commit, which also deletes the note.
    void StorePrinted(int ReceiptNo) const;

    // Stores only the marks. The note stays, so that the next check of the device reads the number: a storno
    // of this sale will need it.
    void StorePrintedWithoutNumber() const;
    void Drop() const;
    void CountAsOwed() const; // the receipt never came out
};

// Ends what is open in the connected device, and settles the notes of that device and of this workstation.
// Raises EAbort when the cashier leaves a note undecided.
void ResolvePendingFiscalReceipt();

// Does the same for a workstation with an older register, by asking the cashier.
void ResolveOwnReceiptNotes();

// Names the sales and stornos of this workstation that were stored, and whose receipts never came out. Each
// run of the program tells of them once a day, until they have their receipts or are gone.
void TellOwedReceipts();
