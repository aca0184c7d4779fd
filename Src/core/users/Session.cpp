#include "Src/core/users/Session.h"

#include "Src/core/users/UserRights.h"
#include "Src/core/users/Users.h"
#include "Src/core/workstation/AppOptions.h"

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
        AppOptions->SetLastLoginName(GetUserName(ID));
}
