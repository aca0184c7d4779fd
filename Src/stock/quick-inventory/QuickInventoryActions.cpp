#include "Platform/values/Errors.h"
#include "Src/core/files/Companion.h"
#include "Src/core/Messages.h"
#include "Src/core/windows/MainWindow.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/stock/quick-inventory/QuickInventoryForms.h"
#include "Src/stock/Stock.h"

void StartQuickInventory()
{
    if (QuickInventoryID())
        throw EError(QuickInventoryIsOpen);
    TInventorizationImediateStartForm().ShowModal();
}

void CountQuickInventory()
{
    if (const TCompanion Program("Quinto"); !Program.Path().isEmpty())
        return Program.StartOnce("бърза инвентаризация", {AppOptions->GetDatabasePath()});
    if (MainWindow->ShowMDIChildByName("QuickCountForm"))
        return;
    auto* Counting = new TQuickCountForm;
    Counting->setObjectName("QuickCountForm");
    MainWindow->ShowMDIChild(Counting);
}

void EndQuickInventory()
{
    const int ID = QuickInventoryID();
    if (!ID)
        throw EError(NoQuickInventory);
    if (TInventorizationImediateEndForm().ShowModal() != mrOk)
        return;
    FinishQuickInventory(ID);
    ShowInfo("Протоколът за инвентаризация е приключен успешно!");
}
