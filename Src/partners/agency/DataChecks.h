#pragma once

#include "Src/partners/agency/AgencySettings.h"

// What the drug agency would refuse, found before the report is sent. Some only count it for the window of
// the report; the others open a window in which the user mends it, and answer how much is left.

int CountSespaDataIssues(const TSespaPeriod& Period); // of suppliers, customers and the pharmacy
int RunSespaDataCheck(const TSespaPeriod& Period);

int CountLotsWithoutBatch(const TSespaPeriod& Period);
int CheckSespaParcelData(const TSespaPeriod& Period); // only shown to a user who may not change deliveries

// Transactions that the agency has refused in the period, and those without an answer, whatever their date.
int CountSespaErrorTransactions(const TSespaPeriod& Period);
int ShowSespaErrorTransactions(const TSespaPeriod& Period);
