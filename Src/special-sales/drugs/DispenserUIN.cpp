#include "Src/special-sales/drugs/DispenserUIN.h"

#include "Src/core/codes/Identifiers.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/users/Users.h"

static bool OfferAsDefault(const QString& Why, int UserID, const QString& UIN)
{
    if (!Confirm(Why + "\r\nЖелаете ли този потребител да използва посочения УИН при рецепти опиати?"))
        return false;
    ChangeDatabase({}, [&] {
        ExecSQL("UPDATE APP_USER SET USER_UIN = :UIN WHERE ID = :ID", {{"UIN", UIN}, {"ID", UserID}});
    });
    return true;
}

bool AcceptDispenserUIN(int UserID, const QString& Old, const QString& New)
{
    constexpr int RightToEditUsers = 1;
    if (!New.isEmpty() && !IsValidDispenserUIN(New)) // an invalid number is never stored as the user's
        return !ConfirmStaying(Format(
            "Въведената стойност в поле %s е невалидна! Желаете ли да я коригирате?", {"УИН на фармацевта"}));

    if (Old.isEmpty() && GetUserUIN(UserID).isEmpty() &&
        OfferAsDefault(Format("В данните на потребителя \"%s\" не са попълнени данните за УИН код!",
                              {GetUserName(UserID)}),
                       UserID, New))
        return true;

    const QString OnlyHere = "Въведеният УИН на фармацевта ще бъде използван само за тази рецепта!";
    if (UserHasRight(UserID, RightToEditUsers))
        OfferAsDefault(OnlyHere, UserID, New);
    else
        ShowWarning(OnlyHere +
                    "\r\nАко желете да промените вашия УИН по подразбиране, трябва да редактирате данните "
                    "за потребителя!");
    return true;
}
