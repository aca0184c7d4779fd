#include "Src/core/Session.h"

#include "Src/core/UserRights.h"
#include "Src/core/Users.h"
#include "Src/core/Workstation.h"

TWorkstation Workstation;

static int CurrentUserID = -1;

int GetCurrentUserID()
{
    return CurrentUserID;
}

void SetCurrentUser(int ID)
{
    LoadRightsCache(ID);
    CurrentUserID = ID;
    if (ID > 0)
        Workstation.LastLoginName = GetUserName(ID);
}
