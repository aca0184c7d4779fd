#include "Src/nzok-lists/FundLists.h"

#include "Platform/forms/Guard.h"
#include "Src/core/Messages.h"
#include "Src/core/Services.h"
#include "Src/nzok-dialogs/NZOKDialogs.h"
#include "Src/nzok-lists/files/ApplyFundList.h"
#include "Src/nzok-lists/medicines/MedicineMerge.h"
#include "Src/nzok-lists/server/ListDownloads.h"

// Gives medicines the packs of a list that was applied before its day.
static void ChangeDuePacks()
{
    const QStringList Refusals = TMedicineMerge().ChangeDuePacks();
    if (!Refusals.isEmpty())
        ShowWarning(
            "НЗОК вече заплаща тези лекарства в други опаковки, но мерните им единици не могат да бъдат "
            "променени. Поправете ги и приложете списъка отново: дотогава те не могат да се изписват.\r\n\r\n" +
            Refusals.join("\r\n"));
}

void ConnectFundLists()
{
    Services.UpdateFundNotes = RenewFundNotes;
    Services.ChangeFundPacks = ChangeDuePacks;
    Services.CheckFundUpdates = [] {
        Guarded(ChangeDuePacks);
        CheckFundUpdates();
    };
    FundListHooks.RenewRequestedPeriods = [] {
        Guarded(ChangeDuePacks);
        RenewRequestedPeriods();
    };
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
