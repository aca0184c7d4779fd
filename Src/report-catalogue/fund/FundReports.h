#pragma once

void RegisterDispensedMedicines();
void RegisterFundBlank();
void RegisterFundMoves();
void RegisterFundPriceLists();
void RegisterFundProducts();
void RegisterFundSales();
void RegisterInsuranceStatusReport();
void RegisterSpecifications();
void RegisterVeteranReports();

// Asks for a period and tells how many free medicines were dispensed in it: by everybody for an
// administrator, otherwise by the user himself.
void ShowFreePrescriptionCount();
