#pragma once

// Opens a partner for the user to complete what the drug agency wants to know; true when he has saved it.
// Raises when he may not change partners.
bool EditSespaSupplier(int SupplierID);
bool EditSespaCustomer(int CustomerID);

bool MayEditSespaSuppliers();
bool MayEditSespaCustomers();
