#pragma once

class TCustomer;
class TSespaSupplierInfo;

// The drug agency's own lists of partners, in which the user finds one by its name or number. What the agency
// knows of it is taken over.
void SearchSespaWholesalers(TSespaSupplierInfo& Info);
bool SearchSespaRecipients(TCustomer& Customer); // false when he has chosen none
