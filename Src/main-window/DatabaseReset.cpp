#include "Src/main-window/DatabaseReset.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseBackup.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"

#include <QGuiApplication>

static bool MayBeCleared()
{
    constexpr auto Expert = Qt::ShiftModifier | Qt::ControlModifier | Qt::AltModifier;
    if (!Confirm("Сигурни ли сте, че желаете да изтриете всички данни от базата?"))
        return false;
    if ((QGuiApplication::queryKeyboardModifiers() & Expert) == Expert)
        return true;
    return Confirm(
               "Трябва да архивирате базата данни преди това! Сигурни ли сте, че желаете да продължите?") &&
           BackupOrConsent(
               N18Now().toString("'Tavorin('yyyy-MM-dd_HH-mm-ss')_Before_CleanUpDB.gbk'"),
               "Ако продължите с нулирането на базата данни, ще загубите наличните данни в текущата база!",
               "Нулирането на базата данни не може да бъде извършено поради отказано архивиране на "
               "данните!");
}

bool ClearDatabase()
{
    if (!MayBeCleared())
        return false;
    QGuiApplication::setOverrideCursor(Qt::WaitCursor);
    const auto Restore = qScopeGuard([] { QGuiApplication::restoreOverrideCursor(); });
    ChangeDatabase({lkSales, lkStock, lkIssueDocuments, lkArticles, lkSaleCorrections, lkInventories,
                    lkDenials, lkMoves},
                   [] { ExecStoredProc("SP_CLEANUP_DB"); });
    return true;
}
