#pragma once

// Brings a supplier's catalogue up to date from his ordering service. All is fetched before anything changes;
// when it fails or the user gives up, the old catalogue stands. That of the distributor comes with his
// promotions and target actions. Raises with what went wrong.
void RefreshSupplierCatalogue(int SupplierID);

// Tells when that was done last, and does it again if the user wants to.
void OfferCatalogueRefresh(int SupplierID);

// For a window of orders that opens: asks when it is time. Whatever goes wrong, the order can begin.
void RefreshDueCatalogue(int SupplierID);
