#pragma once

#include <QtGlobal>

// All invoices of the pharmacy share one sequence; DM->GetNextInvoiceNo draws from it.

enum TInvoiceNoFlag { InvoiceNoExists = 1, HigherInvoiceNoExists = 2 };
int CheckInvoiceNo(qint64 Number); // the sum of the flags that hold

// Before the first invoice: where shall the sequence begin? False when the user gave up.
bool AskFirstInvoiceNo(qint64& Number);

// The documents for the fund are numbered apart; 0 before the first one.
qint64 GetMaxRZOKInvoiceNo();
