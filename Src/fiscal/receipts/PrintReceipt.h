#pragma once

#include "Src/fiscal/receipts/PendingReceipt.h"
#include "Src/fiscal/receipts/ReceiptSource.h"

// Prints the receipt of a stored document on whatever the workstation has: the device of Ordinance N-18, or
// an older cash register. Call it outside any unit of work, and in N-18 mode after CheckN18DeviceConnection.
//
//     if (IsFiscalReceiptPaymentType(Sale.PaymentTypeID()))
//         Sale.NoteReceipt(PrintReceipt(Sale.Receipt(), Sale.N18Document) == EReceipt::Printed);
//
// It shows its progress and its failures itself. The printed mark (SALE.IS_TICKET_PRINTED;
// for a storno the marks of the credit note and of the refunded sale) and the device's number
// are stored in one commit, and the number goes into Document. A document that the database
// has as printed gets no second receipt, and one with nothing to pay is marked without any:
// both count as Printed. An invoice on an older register leaves the mark alone. Outside N-18
// mode, a workstation without a cash register answers NotPrinted and says nothing.
EReceipt PrintReceipt(const TReceiptSource& Source, TN18Document& Document);
