#include "Src/counter/document/SaleRounding.h"

#include "Src/settings/AppGeneralOptions.h"

int RoundingOfPharmacy()
{
    return (GeneralOptions->PrescrItemCalc5SignsNZOK2019() ? srFiveSigns : 0) |
           (GeneralOptions->AllowRoundArtReimbInPrescr() ? srPatientSide : 0) |
           (GeneralOptions->NHIFRoundUpReimb() ? 0 : srFundCut) |
           (GeneralOptions->UseRnd2ForMerchantRoundInDirectSale() ? srPackPrice : 0);
}
