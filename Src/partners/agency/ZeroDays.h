#pragma once

#include "Src/partners/agency/AgencySettings.h"

// Days without a movement are told to the drug agency, too. Only days that are over count.
struct TSespaZeroDays {
    int Count = 0;
    QStringList NotRegistered; // "24.12.2026 /четвъртък/"
};
TSespaZeroDays CollectSespaZeroDates(const TSespaPeriod& Period); // also notes the new ones

void RemoveSespaZeroDate(QDate Day); // for a day that was noted and not registered; inside a unit of work
void ReportSespaZeroDates(const TSespaPeriod& Period);
