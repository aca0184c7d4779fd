#pragma once

#include "Platform/db/Routines.h"

class TDataSet;

// What an invoice to the health fund and the notes to it both say.

// The data of the pharmacy and its bank, under their names in layouts; the row of RZOK_INVOICE tells whether
// the pharmacy charged VAT.
TParams FundPaperValues(TDataSet& Invoice);

// For which prescriptions a row of RZOK_INVOICE, joined with its office, asks the fund to pay.
QString PaidPrescriptionsText(TDataSet& Invoice);
