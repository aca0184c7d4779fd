#include "Src/main-window/menu/MenuConditions.h"

#include "Src/core/DeliveryFiles.h"
#include "Src/core/Inventorisation.h"
#include "Src/core/N18Mode.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/settings/AppGeneralOptions.h"

bool UnderN18()
{
    return N18Mode;
}

bool OutsideN18()
{
    return !N18Mode;
}

bool OutsidePharmacyServer()
{
    return !GeneralOptions || !GeneralOptions->WorkingMode.UseVirelan();
}

bool NoDeliveryCheckRuns()
{
    return !IsDeliveryCheckRunning();
}

bool InventoryRuns()
{
    return Inventorisation.IsActive();
}

bool FastInventoryRuns()
{
    return Inventorisation.IsImmediateActive();
}

bool NoFastInventoryRuns()
{
    return !FastInventoryRuns();
}

bool NoInventoryRuns()
{
    return !InventoryRuns() && !FastInventoryRuns();
}

bool ChecksVeteranGenerica()
{
    return AppOptions->CheckVeteranArticleGenerica();
}

bool NobodyOrWithLocalSettings()
{
    return GetCurrentUserID() <= 0 || HasRight(raLocalSettings);
}

TMainItem::TCondition Option(const bool& (TAppGeneralOptions::*Flag)() const)
{
    return [Flag] { return GeneralOptions && (GeneralOptions->*Flag)(); };
}

bool HasPriceCalculator()
{
    return AppOptions->EnableRCDisplay();
}
