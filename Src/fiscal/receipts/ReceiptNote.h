#pragma once

#include "Src/fiscal/receipts/PendingReceipt.h"

#include <optional>

// A row of PENDING_RECEIPT: committed before a receipt is opened, for a sale with the sale itself, and
// deleted by the commit that stores how it ended. One that is still there tells of a power cut, or of a
// device that fell silent.
struct TReceiptNote {
    TN18DocumentType DocumentType = dtSale;
    int DocumentID = -1;                    // below 0: nothing is stored of it, so neither is a note
    QString DeviceSerial = {};              // empty: an older register, which tells nothing
    QDateTime BegunAt = {};                 // when its receipt was begun
    std::optional<int> LastDocumentNo = {}; // the device's, before this receipt
    bool FreesPrescriptionNo = false;       // of a storno
    bool IsOwn = true;                      // left by this workstation

    // False when the document has got its receipt meanwhile. Raises when another workstation is printing it.
    bool Write() const;

    // Number and marks in one commit, with the note's end.
    void StorePrinted(int ReceiptNo) const;

    // The same but for the note, which stays so that the next check of the device reads the number: a storno
    // of this sale will need it.
    void StorePrintedWithoutNumber() const;
    void Drop() const;
    void CountAsOwed() const; // it never came out
};

// Ends what is open in the connected device, and settles the notes of that device and of this workstation.
// Raises EAbort when the cashier leaves one undecided.
void ResolvePendingFiscalReceipt();

// The same where the workstation has an older register: the cashier is asked.
void ResolveOwnReceiptNotes();

// Names the sales and stornos of this workstation that were stored, and whose receipts never came out. Each
// is told once.
void TellOwedReceipts();
