#pragma once

#include <QVariant>

// All invoices of the pharmacy share one sequence; DM->GetNextInvoiceNo draws from it.

enum TInvoiceNoFlag { InvoiceNoExists = 1, HigherInvoiceNoExists = 2 };
int CheckInvoiceNo(qint64 Number); // answers the sum of the flags that apply

// Asks with which number the invoices shall begin. False when the user gave up.
bool AskFirstInvoiceNo(qint64& Number);

// Asks for the first number and stores it, unless the program numbers invoices already.
bool BeginInvoiceNumbering();

// The next free number of the series that all invoices share. Call it inside a change of the database that
// holds lkSales. A rollback gives the number back.
qint64 DrawInvoiceNo();
qint64 PeekInvoiceNo(); // the number that DrawInvoiceNo would answer now; another workstation may be quicker

// Frees the number of an invoice, whatever document has it in that store: 1 is free sale, 2 the fund's. Does
// nothing for null.
void DeleteSaleInvoice(const QVariant& InvoiceNo, int Kind, int UserID);

// The last number of documents for the fund, which are numbered apart: financial reports, notes to them, and
// electronic invoices. 0 before the first one.
qint64 GetMaxRZOKInvoiceNo();

// The number for such a document. Call it inside the unit that stores the document, with lkSales. Wanted is
// the number that the user has seen or typed; it raises when that is taken. SameDocument is the number that
// the document has already, when it is issued anew or copied to another table.
qint64 DrawFundDocumentNo(qint64 Wanted, qint64 SameDocument = 0);
