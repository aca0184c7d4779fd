#pragma once

#include "Src/counter/document/SaleDocument.h"

// Gives a stored sale that has none the next invoice number, and stores it with the header in one commit. A
// number that another workstation gave the sale meanwhile is kept. Refused while the lines are not the stored
// ones.
void SaveSaleInvoice(TSaleDocument& Sale);

// The next free number of the series that all invoices share. Inside a change of the database that holds
// lkSales; a rollback gives the number back.
qint64 DrawInvoiceNo();
qint64 PeekInvoiceNo(); // which it will be, unless another workstation is quicker

// Where the workstation is set so and its register can do it; otherwise the invoice goes on paper.
bool CashRegisterPrintsInvoice(const TSaleDocument& Sale);

// Asks for the legal reason where goods are invoiced without VAT.
void AskZeroVATReason(TSaleDocument& Sale);

// Since 2007 there is one form of invoice; before that a tax invoice and a simple one.
bool HasUnifiedInvoice(const TSaleDocument& Sale);

// Frees the number, whichever document of that store (1 free sale, 2 the fund's) has it. Null does nothing.
void DeleteSaleInvoice(const QVariant& InvoiceNo, int Kind, int UserID);
