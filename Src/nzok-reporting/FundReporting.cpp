#include "Src/nzok-reporting/FundReporting.h"

#include "Src/core/users/UserRights.h"
#include "Src/nzok-dialogs/NZOKDialogs.h"
#include "Src/nzok-reporting/claim/LotDataCheck.h"
#include "Src/nzok-reporting/half-month/ReportDocumentsForm.h"
#include "Src/nzok-reporting/notices/SettingsForms.h"
#include "Src/settings/SettingsWindows.h"

void ConnectFundReporting()
{
    FundListHooks.ShowLotDataCheck = [](QDate First, QDate Last) {
        ShowNZOKLotDataCheck(!HasRight(raEditDeliveries), Last, First);
    };
    SettingsWindows.NZOKSpecData = [](TSettingsPages& Pages) { ShowNZOKSpecDataWindow(&Pages); };
}

TForm* NewNZOKReportDocumentsForm()
{
    return new TNZOKReportDocumentsForm;
}
