#pragma once

class TSale;

// What every editor of a TSale begins with.

// Gives the sale its unique number, the document number that it will probably get, and the walk-in customer.
// False when the user has been told why there can be no sale now.
bool BeginNewSale(TSale& Sale);

// May the user at work change this stored sale, as far as neither a receipt nor an invoice forbids it?
bool MayChangeStoredSale(const TSale& Sale);
