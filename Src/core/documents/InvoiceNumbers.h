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

// The documents for the fund are numbered apart; 0 before the first one.
qint64 GetMaxRZOKInvoiceNo();
