#include "Src/WS/chain/Chain.h"

#include "Src/settings/SettingsWindows.h"
#include "Src/WS/chain/settings/WorkingModeForm.h"

void ConnectChain()
{
    SettingsWindows.WorkingMode = [](TSettingsPages& Pages) { TWorkingModeForm(Pages).ShowModal(); };
}
