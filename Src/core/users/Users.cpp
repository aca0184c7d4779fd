#include "Src/core/users/Users.h"

#include "Platform/values/Errors.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"

#include <algorithm>

QString GetUserName(int UserID)
{
    return GetQueryValue("SELECT NAME FROM APP_USER WHERE ID = :ID", {{"ID", UserID}}).toString();
}

TKeyItems CurrentStaff()
{
    return FillKeyedListsFromQuery(R"(
        SELECT ID, NAME
        FROM APP_USER
        WHERE PWD IS NOT NULL AND (GROUP_ID IS NULL
            OR GROUP_ID NOT IN (SELECT ID FROM APP_USER WHERE NAME = 'Бивши служители'))
        ORDER BY ID)",
                                   "ID", "NAME");
}

bool MayWork(int UserID)
{
    const TKeyItems Staff = CurrentStaff();
    return std::ranges::find(Staff, UserID, &TKeyItem::Key) != Staff.end() && UserHasRight(UserID, raWork);
}

void CheckStillAllowed(int Right, const QString& What)
{
    if (const int UserID = GetCurrentUserID(); !MayWork(UserID) || !UserHasRight(UserID, Right))
        throw EError("Вече нямате право да " + What + ".");
}

QString GetUserNameByUIN(const QString& UIN, int OtherwiseUserID)
{
    int ID;
    QString Name;
    return FindUserByUIN(UIN, ID, Name) && !Name.isEmpty() ? Name : GetUserName(OtherwiseUserID);
}

bool FindUserByUIN(const QString& UIN, int& ID, QString& Name)
{
    const auto User =
        OpenQuery("SELECT FIRST 1 ID, NAME FROM APP_USER WHERE USER_UIN = :UIN", {{"UIN", UIN}});
    if (User->IsEmpty())
        return false;
    ID = User->Field("ID").AsInteger();
    Name = User->Field("NAME").AsString();
    return true;
}

QString GetLastPharmacistUINOfCurrentUser()
{
    return GetQueryValue(
               R"(
        SELECT FIRST 1 PS.PHARMACIST_UIN
        FROM (SELECT FIRST 1000 ID FROM SALE WHERE USER_ID = :USER_ID ORDER BY USER_ID DESC, ID DESC) S
        INNER JOIN PRESCRIPTION_SALE PS ON PS.ID = S.ID
        WHERE PS.PHARMACIST_UIN <> ''
        ORDER BY S.ID DESC)",
               {{"USER_ID", GetCurrentUserID()}})
        .toString();
}
