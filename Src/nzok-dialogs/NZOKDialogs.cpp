#include "Src/nzok-dialogs/NZOKDialogs.h"

#include "Src/core/users/Rights.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/closing/KeysAhead.h"
#include "Src/counter/closing/SaleNZOKNoForm.h"
#include "Src/counter/saving/RightToSell.h"
#include "Src/customers/privacy/PersonalData.h"
#include "Src/e-prescriptions/EPrescriptions.h"
#include "Src/fiscal/checks/DeviceChecks.h"
#include "Src/nzok-dialogs/editor/SaleNZOKEditDlgForm.h"
#include "Src/nzok-dialogs/editor/SaleNZOKQntDistributeDlgForm.h"
#include "Src/nzok-dialogs/list/SalesNZOKForm.h"
#include "Src/sale/corrections/CreditNotes.h"
#include "Src/sale/Sale.h"
#include "Src/settings/SettingsNews.h"

using TPrepareEditor = std::function<void(TSaleNZOKEditDlgForm& Editor)>;

static bool EnterOnePrescription(const TPrepareEditor& Prepare)
{
    if (!CheckN18DeviceBeforeSale())
        return false;
    TakeNewSettings();
    CheckGDPRData();
    TSaleNZOKEditDlgForm Editor;
    Prepare(Editor);
    const bool IsConfirmed = Editor.Execute();
    RefreshOpenSalesLists();
    if (IsConfirmed && AppOptions->ShowPrescriptionNoOnConfirm())
        TSaleNZOKNoForm().ShowNumber(Editor.Prescription().PrescriptionNo());
    return IsConfirmed;
}

// Sells a prescription, and goes on with what was called for while its receipt was printed: F5 calls for the
// next prescription, a scan for a direct sale.
static bool EnterPrescription(const TPrepareEditor& Prepare)
{
    CheckRightToSell({raFund, raPrescriptions});
    TKeysAhead Keys;
    if (!EnterOnePrescription(Prepare))
        return false;
    while (Keys.CallForNextSale())
        if (Keys.HoldsScan())
            EnterCalledSales(Keys);
        else
            EnterOnePrescription([](TSaleNZOKEditDlgForm&) {});
    return true;
}

void ConnectNZOKDialogs()
{
    ExecuteDistributionDialog = [](TPrescriptionItem& Line, int Quantity) {
        TNZOKDistribution Distribution(Line, Quantity);
        return TSaleNZOKQntDistributeDlgForm(Distribution).Execute();
    };
    CreditNoteHooks.LoadPrescription = LoadPrescription;
}

TForm* NewSalesNZOKForm()
{
    if (!CheckN18DatabaseSchema())
        throw EAbort();
    return new TSalesNZOKForm;
}

void OpenNZOKSaleEditor()
{
    OpenNZOKSaleEditorFor(nullptr);
}

bool OpenNZOKSaleEditorFor(std::unique_ptr<TSaleSource> Source)
{
    return EnterPrescription([&](TSaleNZOKEditDlgForm& Editor) { Editor.SetSource(std::move(Source)); });
}

// Shows the electronic prescription of the sale, if it has one: the health system has to hear of each part.
// Otherwise it begins the next part.
bool OpenNextChronicPart(int SaleID)
{
    return ShowEPrescriptionOfSale(SaleID) ||
           EnterPrescription([&](TSaleNZOKEditDlgForm& Editor) { Editor.BeginNextPart(SaleID); });
}
