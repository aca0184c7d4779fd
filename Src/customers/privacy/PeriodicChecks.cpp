#include "Src/customers/privacy/PersonalData.h"

#include "Platform/forms/Guard.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/users/Session.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/messages/ProgressMessage.h"
#include "Src/shared-ui/messages/SystemRecoveryWarningForm.h"

#include <QScopeGuard>

std::function<void()> CheckUnsentSespaData;

namespace {

// True at the first call, and then whenever that many seconds have passed since it was last true.
bool IsCheckDue(QDateTime& Last, int Seconds)
{
    if (Last.isValid() && qAbs(Last.secsTo(N18Now())) < Seconds)
        return false;
    Last = N18Now();
    return true;
}

void CheckSESPAData()
{
    static QDateTime Last;
    if (CheckUnsentSespaData && GeneralOptions->EnableSESPADataCheck() &&
        AppOptions->CheckAutomaticallyForSespaReportData() &&
        IsCheckDue(Last, GeneralOptions->SESPADataCheckIntervalInSec()))
        CheckUnsentSespaData();
}

int CountCustomersWithoutConsent()
{
    const TProgressMessage Progress("Проверка на GDPR условия...", 6);
    return GetQueryValue("SELECT COUNT(*) FROM CUSTOMER_CONSENT WHERE GDPR_STATUS = 0").toInt();
}

void WarnOfMissingConsents(int Count)
{
    TSystemRecoveryWarningForm::ShowGDPRWarning(Count);
    ChangeDatabase({}, [Count] {
        ExecSQL(R"(INSERT INTO GDPR_POPUP (ID, USER_ID, POPUP_DATE, INFO)
                   VALUES (NEXT VALUE FOR GDPR_POPUP_ID, :USER_ID, :MOMENT, :CUSTOMERS))",
                {{"USER_ID", GetCurrentUserID()}, {"MOMENT", N18Now()}, {"CUSTOMERS", Count}});
    });
}

} // namespace

bool CheckGDPRData()
{
    static QDateTime Last;
    const auto InEveryOutcome = qScopeGuard([] { Guarded(CheckSESPAData); });
    if (!GeneralOptions->EnableGDPRDataCheck() ||
        !IsCheckDue(Last, GeneralOptions->GDPRDataCheckIntervalInSec()))
        return true;
    const int Count = CountCustomersWithoutConsent();
    if (Count > 0)
        Guarded([Count] { WarnOfMissingConsents(Count); }); // when this fails, sales go on
    return Count == 0;
}
