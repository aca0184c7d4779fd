#pragma once

#include <QVariant>

// All invoices of the pharmacy share one sequence; DM->GetNextInvoiceNo draws from it.

enum TInvoiceNoFlag { InvoiceNoExists = 1, HigherInvoiceNoExists = 2 };
int CheckInvoiceNo(qint64 Number); // the sum of the flags that hold

// Before the first invoice: where shall the sequence begin? False when the user gave up.
bool AskFirstInvoiceNo(qint64& Number);

// Asks that and stores the answer, unless the program numbers invoices already.
bool BeginInvoiceNumbering();

// The next free number of the series that all invoices share. Inside a change of the database that holds
// lkSales; a rollback gives the number back.
qint64 DrawInvoiceNo();
qint64 PeekInvoiceNo(); // which it will be, unless another workstation is quicker

// Frees the number, whichever document of that store (1 free sale, 2 the fund's) has it. Null does nothing.
void DeleteSaleInvoice(const QVariant& InvoiceNo, int Kind, int UserID);

// The documents for the fund are numbered apart: its financial reports, their notes and the electronic
// invoices. 0 before the first one.
qint64 GetMaxRZOKInvoiceNo();

// The number for such a document. Like DrawInvoiceNo inside the unit that stores it, with lkSales. Wanted is
// what the user was shown or has typed; it raises where that is taken. A document that is issued anew, or is
// copied from one table to the other, names the number it has so far.
qint64 DrawFundDocumentNo(qint64 Wanted, qint64 SameDocument = 0);
