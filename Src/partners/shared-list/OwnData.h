#pragma once

// What the pharmacy tells the shared product list of itself. All of it raises at the first thing that goes
// wrong; the user may give up between two requests.

void SendOwnNomenclature();  // articles, by the thousand, producers and suppliers
void SendOwnSupplierCodes(); // by which suppliers call linked products, where the list doesn't know that yet
