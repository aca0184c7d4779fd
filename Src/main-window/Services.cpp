#include "Src/main-window/Services.h"

#include "Src/customers/Customers.h"
#include "Src/customers/privacy/PersonalData.h"
#include "Src/settings/SettingsWindows.h"

TServices Services;

void ConnectServices()
{
    Services.CheckPersonalData = CheckGDPRData;
    SettingsWindows.Promotions = EditPromotionSettings;
}
