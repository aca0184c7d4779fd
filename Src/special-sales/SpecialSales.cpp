#include "Src/special-sales/SpecialSales.h"

#include "Src/special-sales/drugs/DrugSaleLaunchers.h"
#include "Src/special-sales/veterans/VeteranLaunchers.h"
#include "Src/special-sales/wholesale/WholesaleLaunchers.h"

void ConnectSpecialSales()
{
    ConnectWholesale();
    ConnectVeteranSales();
    ConnectDrugSales();
}
