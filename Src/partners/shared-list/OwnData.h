#pragma once

// What the pharmacy tells the shared product list of itself. All of it raises at the first thing that goes
// wrong; the user may give up between two requests.

void SendOwnNomenclature();  // articles, a thousand at a time, producers and suppliers
void SendOwnSupplierCodes(); // the suppliers' codes for linked products, where the list lacks them
