#include "Src/counter/saving/RightToSell.h"

#include "Platform/values/Errors.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Src/fiscal/users/N18Auditor.h"

void CheckRightToSell(std::initializer_list<int> Rights)
{
    if (IsN18AuditorLoggedIn)
        throw EError("Одиторът преглежда продажбите, но не може да продава.");
    const QSet<int> Granted = RightsOf(GetCurrentUserID());
    for (const int Right : Rights)
        if (!Granted.contains(Right))
            throw EError("Нямате право да правите такива продажби.");
}
