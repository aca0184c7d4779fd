#include "Src/add-ons/AddOns.h"

#include "Src/add-ons/AvailabilityAddOn.h"
#include "Src/add-ons/CardsAddOn.h"
#include "Src/add-ons/EPrescriptionAddOn.h"
#include "Src/add-ons/LoyaltyAddOn.h"
#include "Src/add-ons/PacksAddOn.h"
#include "Src/add-ons/PartnerOrderAddOn.h"
#include "Src/add-ons/RobotAddOn.h"
#include "Src/chain/orders/PartnerOrderSale.h"
#include "Src/counter/saving/SaleSaving.h"

void ConnectAddOns()
{
    // Every step of a sale calls the add-ons in this order. Those whose step can't be taken back come last.
    SaleAddOns = {MakeAvailabilityAddOn, MakeRobotAddOn,   MakeCardsAddOn,        MakePacksAddOn,
                  MakePartnerOrderAddOn, MakeLoyaltyAddOn, MakeEPrescriptionAddOn};
    OnTakenBack = {NamePartnerOrder, NameCardProgrammes, AnnulTakenBack, TakeOffRunningTotal};
    ConnectEPrescriptionSales();
}
