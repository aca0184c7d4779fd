#pragma once

#include "Platform/db/Routines.h"

class TDataSet;

// What an invoice to the health fund and the notes to it both say.

TParams FundPaperValues(); // of the pharmacy and its bank, under their names in layouts

// For which prescriptions a row of RZOK_INVOICE, joined with its office, asks the fund to pay.
QString PaidPrescriptionsText(TDataSet& Invoice);
