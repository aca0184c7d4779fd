#include "Src/core/Session.h"

#include "Src/core/Workstation.h"

TWorkstation Workstation;

static int CurrentUserID = -1;

int GetCurrentUserID()
{
    return CurrentUserID;
}

void SetCurrentUser(int ID)
{
    CurrentUserID = ID;
}
