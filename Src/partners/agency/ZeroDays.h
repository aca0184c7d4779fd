#pragma once

#include "Src/partners/agency/AgencySettings.h"

// Days without a movement are told to the drug agency, too. Only such as are over.
struct TSespaZeroDays {
    int Count = 0;
    QStringList NotRegistered; // "24.12.2026 /четвъртък/"
};
TSespaZeroDays CollectSespaZeroDates(const TSespaPeriod& Period); // notes those that are new

void RemoveSespaZeroDate(QDate Day); // where it was noted and not registered; inside a unit of work
void ReportSespaZeroDates(const TSespaPeriod& Period);
