#include "Src/add-ons/AddOns.h"

#include "Src/add-ons/EPrescriptionAddOn.h"
#include "Src/add-ons/PacksAddOn.h"

void ConnectAddOns()
{
    SaleAddOns = {MakePacksAddOn, MakeEPrescriptionAddOn};
    ConnectEPrescriptionSales();
}
