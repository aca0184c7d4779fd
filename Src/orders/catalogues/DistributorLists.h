#pragma once

// Makes the catalogue for orders, and the distributor's price list, from what his service has told in the
// tables QUARNEL_.... Call it inside a unit of work.
void TakeDistributorLists(int SupplierID);
