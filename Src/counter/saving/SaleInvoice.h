#pragma once

#include "Src/core/documents/InvoiceNumbers.h"
#include "Src/counter/document/SaleDocument.h"

// Gives a stored sale that has none the next invoice number, and stores it with what was changed in the
// header, in one commit. A number that another workstation gave the sale meanwhile is kept. Refused while the
// lines are not the stored ones, and when another workstation has printed or reversed the sale.
void SaveSaleInvoice(TSaleDocument& Sale);

// Where the workstation is set so and its register can do it; otherwise the invoice goes on paper.
bool CashRegisterPrintsInvoice(const TSaleDocument& Sale);

// Asks for the legal reason where goods are invoiced without VAT.
void AskZeroVATReason(TSaleDocument& Sale);

// Since 2007 there is one form of invoice; before that a tax invoice and a simple one.
bool HasUnifiedInvoice(const TSaleDocument& Sale);
