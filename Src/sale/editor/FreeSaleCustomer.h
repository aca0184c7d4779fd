#pragma once

#include "Src/counter/people/PatientField.h"

class TSale;

// The customer of a sale that he pays himself, at the counter or wholesale.

enum class EUnknownName {
    NewCustomer, // who is stored with the sale
    LookUp,      // among the names that begin so
};
TPersonRules FreeSaleCustomer(TCustomer& Customer, EUnknownName UnknownName, bool AlsoByEGN = false);

// A veteran who buys here pays for himself; his prescriptions have a window of their own.
void TreatVeteranAsCustomer(TSale& Sale);
