#include "Src/add-ons/AddOns.h"

#include "Src/add-ons/AvailabilityAddOn.h"
#include "Src/add-ons/EPrescriptionAddOn.h"
#include "Src/add-ons/LoyaltyAddOn.h"
#include "Src/add-ons/PacksAddOn.h"
#include "Src/add-ons/RobotAddOn.h"
#include "Src/add-ons/PartnerOrderAddOn.h"

void ConnectAddOns()
{
    SaleAddOns = {MakeAvailabilityAddOn, MakeRobotAddOn, MakePacksAddOn, MakePartnerOrderAddOn, MakeLoyaltyAddOn,
                  MakeEPrescriptionAddOn};
    ConnectEPrescriptionSales();
}
