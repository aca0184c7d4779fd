#include "Platform/values/Errors.h"
#include "Src/core/database/DatabaseBackup.h"
#include "Src/core/Inventorisation.h"
#include "Src/core/Messages.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/windows/MainWindow.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/stock/inventory/InventorizationStartForm.h"
#include "Src/stock/inventory/Inventory.h"
#include "Src/stock/inventory/InvProtocolForm.h"
#include "Src/stock/Stock.h"

#include <QDir>

void StartOrShowInventory()
{
    if (!Inventorisation.IsActive(true) && TInventorizationStartForm().ShowModal() == mrIgnore)
        ShowInfo("Междувременно е започната инвентаризация от друг компютър.");
    if (!Inventorisation.IsActive(true) || MainWindow->ShowMDIChildByName("InvProtocolForm"))
        return;
    auto* Protocol = new TInvProtocolForm;
    Protocol->setObjectName("InvProtocolForm");
    MainWindow->ShowMDIChild(Protocol);
}

static bool BackUpBeforeFinishing()
{
    try {
        QDir().mkpath(AppOptions->BackupFolder());
        return BackupDatabase(QDir(AppOptions->BackupFolder()).filePath(InventoryBackupFileName()));
    } catch (const EError& Error) {
        return Confirm("Възникна грешка по време на архивиране на данните!\n\n" + Error.Message() +
                           "\n\nЖелаете ли да приключите инвентаризацията без архив?",
                       mtWarning);
    }
}

void EndInventory()
{
    if (ConfirmInventoryEnd() && (!IsMakeInventoryAutoBackupOn() || BackUpBeforeFinishing()))
        FinishInventory();
}
