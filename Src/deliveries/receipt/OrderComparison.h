#pragma once

// Shows where a stored delivery differs from an order: one
// of the supplier's, or with Ctrl held any, by its number.
void CompareWithOrder(int DeliveryID, int SupplierID);
