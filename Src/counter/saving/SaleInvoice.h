#pragma once

#include "Src/counter/document/SaleDocument.h"
#include "Src/documents/InvoiceNumbers.h"

// Gives a stored sale that has none the next invoice number, and stores it with what was changed in the
// header, in one commit. Refused while the lines are not the stored ones, and when another workstation has
// changed the sale, too; without changes here it is loaded again, and keeps a number that it got there.
void SaveSaleInvoice(TSaleDocument& Sale);

// Where the workstation is set so and its register can do it; otherwise the invoice goes on paper.
bool CashRegisterPrintsInvoice(const TSaleDocument& Sale);

// Asks for the legal reason where goods are invoiced without VAT.
void AskZeroVATReason(TSaleDocument& Sale);

// Since 2007 there is one form of invoice; before that a tax invoice and a simple one.
bool HasUnifiedInvoice(const TSaleDocument& Sale);
