#pragma once

#include "Src/counter/document/SaleDocument.h"
#include "Src/documents/InvoiceNumbers.h"

// Gives a stored sale that has none the next invoice number, and stores that in one
// commit with what was changed in the header. Refused while the lines differ from
// the stored ones, and when another workstation has changed the sale as well. A sale
// without changes is loaded again first, and keeps a number that it got elsewhere.
void SaveSaleInvoice(TSaleDocument& Sale);

// True when the workstation is set so and its register can do it. Otherwise the invoice goes on paper.
bool CashRegisterPrintsInvoice(const TSaleDocument& Sale);

// Asks for the legal reason when goods are invoiced without VAT.
void AskZeroVATReason(TSaleDocument& Sale);

// True since 2007. Before that there were a tax invoice and a simple one.
bool HasUnifiedInvoice(const TSaleDocument& Sale);
