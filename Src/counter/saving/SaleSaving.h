#pragma once

#include "Src/counter/document/SaleDocument.h"
#include "Src/counter/saving/TakenBack.h"

// Stores a sale of any kind with one commit: customer, doctor, header, fiscal record, lot parts, cards and
// packs, and whatever AlsoStore writes, which finds all identifiers in place. When a lot has run short
// meanwhile, nothing is stored: the user is told, the line is distributed anew, and all is tried again, as
// long as that changes neither the quantity nor what the customer was told to pay. Raises EAbort when it
// does, when the user gives up, and when a card programme is asked for a part of a pack. After any failure
// the document has the identifiers and marks that it had before.
void SaveSaleDocument(TSaleDocument& Sale, const std::function<void()>& AlsoStore = {});

// Gives the sale up: a stored one returns its goods and keeps only its header, and one with a unique number
// goes into the void log, all with one commit. Refused once its receipt is printed, while nobody knows
// whether it is, and while it has payments, an invoice or credit notes.
void CancelSaleDocument(TSaleDocument& Sale);

// A line that is taken out of a sale with a unique number goes into the void log.
void LogN18VoidSaleItem(TSaleDocument& Sale, const TSaleLine& Line);

// Returns the goods and leaves nothing of the sale. Refused as cancelling is.
void DeleteSaleDocument(int SaleID);

// A listener of OnTakenBack: the sum that the customer at the counter is told no longer has what has come
// back.
void TakeOffRunningTotal(const TTakenBack& What);

bool SaleExists(int SaleID);
int FindSaleByEntryKey(qint64 Key); // -1: it was never stored
bool SaleHasItems(int SaleID);      // a cancelled one has none
