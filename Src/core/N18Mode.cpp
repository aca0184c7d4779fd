#include "Src/core/N18Mode.h"

#include "Library/system/FileVersion.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ExactClock.h"

#include <QCoreApplication>

bool N18Mode = true;

void InitN18Mode()
{
    N18Mode = !GetFileVersionText(QCoreApplication::applicationFilePath(), true).startsWith("2.5.");
}

void N18Login(int UserID)
{
    if (N18Mode)
        ChangeDatabase({}, [&] {
            SetDBSessionContext("CurrentLoggedUser", QString::number(UserID));
            ExecStoredProc("SP_N18_LOGIN");
        });
}

void N18Logout()
{
    if (N18Mode)
        ChangeDatabase({}, [] { ExecStoredProc("SP_N18_LOGOUT"); });
}
