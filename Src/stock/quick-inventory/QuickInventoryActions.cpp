#include "Library/processes/Running.h"
#include "Platform/system/RunningPrograms.h"
#include "Platform/values/Errors.h"
#include "Src/core/Messages.h"
#include "Src/core/windows/MainWindow.h"
#include "Src/settings/AppOptions.h"
#include "Src/stock/quick-inventory/QuickInventoryForms.h"
#include "Src/stock/Stock.h"

#include <QFileInfo>

void StartQuickInventory()
{
    if (QuickInventoryID())
        throw EError(QuickInventoryIsOpen);
    TInventorizationImediateStartForm().ShowModal();
}

static void RunCountingProgram(const QFileInfo& Program)
{
    if (IsProcessRunning(Program.fileName()))
        ShowInfo("Модулът за бърза инвентаризация вече е стартиран.");
    else if (!ExecNoWait(QString(R"("%1" "%2")").arg(Program.filePath(), AppOptions->GetDatabasePath()), true,
                         Program.path()))
        throw EError("Модулът за бърза инвентаризация не е намерен!");
}

void CountQuickInventory()
{
    if (const QFileInfo Program(TAppOptions::ProgramFolder() + "/Quinto.exe"); Program.exists())
        return RunCountingProgram(Program);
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
