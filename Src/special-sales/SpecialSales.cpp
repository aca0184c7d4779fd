#include "Src/special-sales/SpecialSales.h"

#include "Src/sale/Sale.h"

void ConnectSpecialSales()
{
    // Wholesale

    // Veterans

    // Controlled drugs
}
