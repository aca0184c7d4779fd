#pragma once

void RegisterDispensedMedicines();
void RegisterFundBlank();
void RegisterFundProducts();
void RegisterInsuranceStatusReport();
void RegisterSpecifications();
void RegisterVeteranReports();

// Asks for a period and tells how many free medicines were dispensed in it: by everybody for an
// administrator, otherwise by the user himself.
void ShowFreePrescriptionCount();
