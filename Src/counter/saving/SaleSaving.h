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

// Gives a sale up: a stored one returns its goods and keeps only its header, and one with a unique number
// goes into the void log, all with one commit. Refused once its receipt is printed, while nobody knows
// whether it is, and while it has payments, an invoice or credit notes.
void CancelSaleDocument(TSaleDocument& Sale);

// Notes in the void log a line that is taken out of a sale with a unique number.
void LogN18VoidSaleItem(TSaleDocument& Sale, const TSaleLine& Line);

// Returns the goods and leaves nothing of the sale. Refused in the same cases as CancelSaleDocument.
void DeleteSaleDocument(int SaleID);

// Listens to OnTakenBack: takes what has come back off the sum that the customer at the counter is told.
void TakeOffRunningTotal(const TTakenBack& What);

bool SaleExists(int SaleID);
int FindSaleByEntryKey(qint64 Key); // -1 when no sale was stored with this key
bool SaleHasItems(int SaleID);      // false for a cancelled sale
