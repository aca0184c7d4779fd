#include "Src/nzok-lists/FundLists.h"

#include "Src/core/Services.h"
#include "Src/nzok-dialogs/NZOKDialogs.h"
#include "Src/nzok-lists/files/ApplyFundList.h"
#include "Src/nzok-lists/server/ListDownloads.h"

void ConnectFundLists()
{
    Services.UpdateFundNotes = RenewFundNotes;
    Services.CheckFundUpdates = CheckFundUpdates;
    FundListHooks.RenewRequestedPeriods = RenewRequestedPeriods;
    FundListHooks.DownloadFundDrugList = DownloadFundDrugList;
}

void ActualiseDrugs()
{
    ApplyFundListByHand(ukDrugs);
}

void ActualiseDrugDisease()
{
    ApplyFundListByHand(ukDrugDisease);
}

void ActualizeDrugPrescription()
{
    ApplyFundListByHand(ukDrugPrescription);
}

void ActualizeDrugAge()
{
    ApplyFundListByHand(ukDrugAge);
}

void ActualiseDiseases()
{
    ApplyFundListByHand(ukDiseases);
}

void ActualiseSuppliers()
{
    ApplyFundListByHand(ukNZOKSuppliers);
}

void ActualisePractices()
{
    ApplyFundListByHand(ukPractices);
}

void ActualiseDelimiDrugs()
{
    ApplyFundListByHand(ukDivisibleDrugs);
}

void ActualiseVoidPatients()
{
    ApplyFundListByHand(ukVoidPatients);
}
