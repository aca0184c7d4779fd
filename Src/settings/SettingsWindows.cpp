#include "Src/settings/SettingsWindows.h"

#include "Platform/forms/Action.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/settings/AppOptionsDialog.h"
#include "Src/shared-ui/lists/GridScan.h"

TSettingsWindows SettingsWindows;

void ConnectSettings()
{
    TAppOptions::NewDialog = [] { return std::make_unique<TAppOptionsDialog>(); };
    TGridScan::ShortestCode = [] { return GeneralOptions->BarcodeMinLength(); };
}

void NeedsWindow(TAction& Action, const TSettingsWindows::TWindow& Window)
{
    if (!Window)
        Action.SetMissing("Тази част на програмата не е инсталирана.");
}
