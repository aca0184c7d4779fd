#pragma once

#include "Src/partners/agency/AgencySettings.h"

// What the drug agency would refuse, found before the report is sent. Each counts in silence for the window
// of the report, or opens a window in which the user mends it; the answer is what is left.

int CountSespaDataIssues(const TSespaPeriod& Period); // of suppliers, customers and the pharmacy
int RunSespaDataCheck(const TSespaPeriod& Period);

int CountLotsWithoutBatch(const TSespaPeriod& Period);
int CheckSespaParcelData(
    const TSespaPeriod& Period); // only to be looked at, for who may not change deliveries

// What the agency has refused in the period, and what it hasn't answered, whatever its date.
int CountSespaErrorTransactions(const TSespaPeriod& Period);
int ShowSespaErrorTransactions(const TSespaPeriod& Period);
