#include "Src/settings/SettingsNews.h"

#include "Platform/values/Errors.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/users/Users.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QApplication>

static bool HasNews = false;

void NoteNewSettings()
{
    HasNews = true;
}

bool TakeNewSettings()
{
    if (!HasNews || !GeneralOptions)
        return false;
    GeneralOptions->Load();
    if (const int UserID = GetCurrentUserID(); UserID > 0) {
        LoadRightsCache(UserID);
        CheckRightToWork(UserID);
    }
    HasNews = false;
    return true;
}

void CheckRightToWork(int UserID)
{
    if (!MayWork(UserID))
        throw EError("Този потребител няма право да ползва " + QApplication::applicationDisplayName() + ".");
}
