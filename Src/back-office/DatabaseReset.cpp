#include "Src/back-office/BackOffice.h"
#include "Src/back-office/DBClearOptionsForm.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseBackup.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/Messages.h"
#include "Src/core/named-settings/EnvironmentVariables.h"
#include "Src/core/ProgramClock.h"
#include "Src/documents/RecoveryCheck.h"

#include <QGuiApplication>

static bool MayBeCleared()
{
    return ConfirmWithCare("Сигурни ли сте, че желаете да изтриете всички данни от базата?") &&
           (IsExpertHoldingKeys() ||
            BackupOrConsent(
                "CleanUpDB",
                "Ако продължите с нулирането на базата данни, ще загубите наличните данни в текущата база!",
                "Нулирането на базата данни не може да бъде извършено поради отказано архивиране на данните!"));
}

static void ClearDocuments()
{
    QGuiApplication::setOverrideCursor(Qt::WaitCursor);
    const auto Restore = qScopeGuard([] { QGuiApplication::restoreOverrideCursor(); });
    ChangeDatabase({lkSales, lkStock, lkIssueDocuments, lkArticles, lkSaleCorrections, lkInventories,
                    lkDenials, lkMoves},
                   [] {
                       ExecStoredProc("SP_CLEANUP_DB");
                       PostDatabaseEvent("INV_END"); // an open inventory has gone with the rest
                       PostDatabaseEvent("IMED_INV_END");
                   });
    WriteEnvVar(DatabaseReplacedAt, N18Now().toString(Qt::ISODate));
}

void ClearDatabase()
{
    CheckNobodyElseWorks(DM->MainDatabase); // what is being sold would be in neither database
    if (!MayBeCleared())
        return;
    CheckNobodyElseWorks(DM->MainDatabase);
    ClearDocuments();
    if (Confirm("Искате ли да посочите допълнителни опции за нулиране на базата данни?"))
        TDBClearOptionsForm().ShowModal();
}
