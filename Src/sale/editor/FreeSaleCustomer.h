#pragma once

#include "Src/counter/people/PatientField.h"

class TSale;

// The customer of a sale that he pays himself, at the counter or wholesale.

enum class EUnknownName {
    NewCustomer, // the name is a new customer's, who is stored with the sale
    LookUp,      // the user chooses among the customers whose names begin with it
};
TPersonRules FreeSaleCustomer(TCustomer& Customer, EUnknownName UnknownName, bool AlsoByEGN = false);

void CheckMayAddCustomer(); // raises where the user lacks the right

// A veteran who buys here pays for himself; his prescriptions have a window of their own.
void TreatVeteranAsCustomer(TSale& Sale);
