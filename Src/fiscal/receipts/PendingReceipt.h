#pragma once

#include "Src/fiscal/documents/N18Document.h"

#include <functional>

// Unknown: the device never told how the receipt ended. Such a document is neither printed again nor voided
// before SettleReceipt has found out.
enum class EReceipt { Printed, NotPrinted, Unknown };

// Finds out whether the document has its receipt. Where one was begun and its end is not known, the device is
// asked, or else the cashier, and the answer is stored. Whoever voids, discards or deletes a stored document
// calls it first, outside any unit of work, and goes on only with NotPrinted.
EReceipt SettleReceipt(int DocumentID, TN18DocumentType Type = dtSale);

// Both are called inside the unit that stores or takes back a document. A receipt that is to follow is noted
// with the document itself: if the program is cut off in between, the next check of the device tells that it
// is owed. Raises while another workstation prints it, or doesn't know whether it has.
void NoteOwedReceipt(int DocumentID, TN18DocumentType Type = dtSale);
void ForgetOwedReceipt(int DocumentID, TN18DocumentType Type = dtSale);

// Called after a storno, of which others have to know, too. Its note stays beside its printed receipt until
// whoever tells them forgets it: where the program was cut off before, the next check of the device finds the
// note and calls this again.
inline std::function<void(int SaleCorrectionID)> TellOfStorno;
