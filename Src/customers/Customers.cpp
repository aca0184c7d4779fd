#include "Src/customers/Customers.h"

#include "Src/core/Services.h"
#include "Src/customers/documents/CustomerFilesForm.h"
#include "Src/customers/privacy/PersonalData.h"
#include "Src/settings/SettingsWindows.h"

void ConnectCustomers()
{
    RemoveOpenedDocuments();
    Services.CheckPersonalData = CheckGDPRData;
    SettingsWindows.Promotions = EditPromotionSettings;
}
