#include "Src/core/users/LoginRecords.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/users/Session.h"
#include "Src/core/workstation/AppOptions.h"

static QDateTime PeriodStart;

// Workstations without a cash register share a row, and the first ones start in the same minute each morning.
void RecordLoginStats()
{
    ChangeDatabase({lkSettings}, [] {
        ExecSQL(R"(
            UPDATE OR INSERT INTO LOGIN_STATS (RN, LOGIN_TIME, LOGOUT_TIME)
            VALUES (:RN, CURRENT_TIMESTAMP, NULL)
            MATCHING (RN))",
                {{"RN", AppOptions->CashRegisterSN1()}});
    });
    PeriodStart = GetServerTime();
}

void RecordLogoutStats()
{
    ChangeDatabase({lkSettings}, [] {
        ExecSQL("UPDATE LOGIN_STATS SET LOGOUT_TIME = CURRENT_TIMESTAMP WHERE RN = :RN",
                {{"RN", AppOptions->CashRegisterSN1()}});
        WriteLoginInfo(GetCurrentUserID());
    });
}

void WriteLoginInfo(int UserID)
{
    const QDateTime Now = GetServerTime();
    if (UserID > 0)
        ChangeDatabase({}, [&] {
            ExecSQL(R"(
                INSERT INTO LOGIN_INFO (ID, LOGIN_TIME, LOGOUT_TIME, USER_ID)
                VALUES (:ID, :LOGIN_TIME, :LOGOUT_TIME, :USER_ID))",
                    {{"ID", NextID("LOGIN_INFO_ID")},
                     {"LOGIN_TIME", PeriodStart},
                     {"LOGOUT_TIME", Now},
                     {"USER_ID", UserID}});
        });
    PeriodStart = Now;
}
