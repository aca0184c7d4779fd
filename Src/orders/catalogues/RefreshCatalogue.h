#pragma once

// Brings a supplier's catalogue up to date from his ordering service. All is fetched before anything changes;
// when it fails or the user gives up, the old catalogue stays. The distributor's comes with his promotions
// and target actions. Raises what went wrong.
void RefreshSupplierCatalogue(int SupplierID);

// Tells when the catalogue was last brought up to date, and does so again if the user wants to.
void OfferCatalogueRefresh(int SupplierID);

// For a window of orders that opens: asks the user when the
// catalogue is due. Whatever goes wrong, the order can begin.
void RefreshDueCatalogue(int SupplierID);
