#pragma once

// What the distributor's service has told, in the tables QUARNEL_..., becomes the catalogue that orders are
// made from, and his price list. Part of the caller's unit of work.
void TakeDistributorLists(int SupplierID);
