#pragma once

class TSale;

// What every editor of a TSale begins with.

// Gives it its unique number, the number that it will probably get, and the walk-in customer. False when the
// user has been told why there can be no sale now.
bool BeginNewSale(TSale& Sale);

// May the user at work change this stored sale, as far as neither a receipt nor an invoice forbids it?
bool MayChangeStoredSale(const TSale& Sale);
