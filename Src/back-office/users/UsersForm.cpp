#include "Src/back-office/users/UsersForm.h"

#include "Platform/db/Query.h"
#include "Src/back-office/BackOffice.h"
#include "Src/back-office/users/AppUser.h"
#include "Src/back-office/users/RightsForm.h"
#include "Src/core/CommandLine.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/files/Companion.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"

TUsersForm::TUsersForm() : TListForm("Потребители")
{
    acAddGroup->OnUpdate = [] {};
    List(
        dgrUsers,
        R"(SELECT U.ID, U.NAME, TRIM(IIF(U.PWD IS NULL, 'група', 'потребител')) KIND, G.NAME GROUP_NAME, E.FULL_NAME,
                  U.USER_UIN
           FROM APP_USER U
           LEFT JOIN APP_USER G ON G.ID = U.GROUP_ID
           LEFT JOIN N18_APP_USER E ON E.ID = U.ID)",
        "U.NAME", {acAddGroup, acRights});
}

// Opens the dialog, and again with what was typed when saving is refused.
int TUsersForm::EditUser(int ID, bool AsGroup)
{
    constexpr int Pharmacists = 3; // the group of a new user: without one he couldn't even log in
    TAppUser User;
    User.SetIsGroup(AsGroup);
    if (ID > 0)
        User.Load(ID);
    else if (!AsGroup && RecordExistsByKey("APP_USER", "ID", Pharmacists))
        User.SetGROUP_ID(Pharmacists);
    User.SetDialogFormCaption(User.IsGroup() ? "Група потребители" : "Потребител");
    return User.ExecuteAndSave(this) ? User.ID() : 0;
}

void TUsersForm::DeleteRecord(int ID)
{
    TAppUser().Delete(ID);
}

QString TUsersForm::DeleteQuestion() const
{
    return QString("Да се изтрие ли „%1“?").arg(Records()["NAME"].AsString());
}

void TUsersForm::acRightsExecute()
{
    TRightsForm(Records()["ID"].AsInteger(), this).ShowModal();
}

void EditUsers()
{
    const QString Settings = StartValues.SettingsFileName;
    if (!TCompanion("Rolvex").Run(Settings.isEmpty() ? QStringList() : QStringList{"-s", Settings}))
        TUsersForm().ShowModal();
    LoadRightsCache(GetCurrentUserID());
}
