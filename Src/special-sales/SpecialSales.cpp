#include "Src/special-sales/SpecialSales.h"

#include "Src/sale/Sale.h"
#include "Src/special-sales/drugs/DrugSaleLaunchers.h"
#include "Src/special-sales/wholesale/WholesaleLaunchers.h"

void ConnectSpecialSales()
{
    ConnectWholesale();

    // Veterans

    // Controlled drugs
    ConnectDrugSales();
}
