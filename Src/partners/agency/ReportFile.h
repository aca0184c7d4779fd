#pragma once

#include "Src/partners/agency/AgencySettings.h"

// What the period's report tells, sent or not, as a text that the agency's site takes: a line for each
// transaction, its fields parted by tabs.
void ExportSespaReportFile(const TSespaPeriod& Period, const QString& FileName);
