#include "Src/fiscal/users/N18Auditor.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/N18Mode.h"
#include "Src/core/named-settings/EnvironmentVariables.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/users/Scramble.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/users/Users.h"
#include "Src/fiscal/checks/DeviceChecks.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QRandomGenerator>

namespace {

const QString AuditorName = "Одитор (Н18)";
const QString AuditorGroupName = "Одитори (Н18)";

QString AuditorPassword()
{
    // The first login comes before the program has loaded its general settings, and works also where they
    // can't be loaded.
    return (GeneralOptions
                ? GeneralOptions->N18AuditorPassword()
                : ReadEnvVar("N18AuditorPassword", QVariant::fromValue(TSecret()), false).value<TSecret>())
        .Reveal();
}

int FindAppUserByName(const QString& Name)
{
    const QVariant ID = GetQueryValue("SELECT ID FROM APP_USER WHERE NAME = :NAME", {{"NAME", Name}});
    return ID.isNull() ? -1 : ID.toInt();
}

// Notes the password that was last set from the settings: one that an administrator gives the user later then
// stays. The note has always ended in a random number; as that has three digits, no shorter password passes
// for the noted one.
QByteArray NoteOfPassword(const QString& Password)
{
    return ScrambleText(Password + QString::number(QRandomGenerator::global()->bounded(100, 500)));
}

bool IsNoteOf(const QByteArray& Note, const QString& Password)
{
    const QString Noted = UnscrambleText(Note);
    return Noted.size() == Password.size() + 3 && Noted.startsWith(Password);
}

// Creates a user of the group, or a group when there is none. Without a password nobody knows the user's
// until an administrator gives him one.
int CreateAppUser(const QString& Name, int GroupID, const QString& Password)
{
    const int ID = NextID("APP_USER_ID");
    const QString Secret =
        Password.isEmpty() ? QString::number(QRandomGenerator::system()->generate64(), 36) : Password;
    const auto OfUser = [&](const QVariant& Value) { return GroupID > 0 ? Value : QVariant(); };
    ExecSQL(
        R"(INSERT INTO APP_USER (ID, NAME, GROUP_ID, PWD, PWD2, SEC)
           VALUES (:ID, :NAME, :GROUP_ID, :PWD, :PWD2, :SEC))",
        {{"ID", ID},
         {"NAME", Name},
         {"GROUP_ID", OfUser(GroupID)},
         {"PWD", OfUser(ScrambleText(Secret))},
         {"PWD2", OfUser(NoteOfPassword(Secret))},
         {"SEC", RightsCheckValue(ID, GroupID)}});
    ExecSQL(R"(UPDATE N18_APP_USER
               SET N18_CREATE_DATE = :CREATED, N18_MODIFY_DATE = :CREATED, FULL_NAME = :NAME
               WHERE ID = :ID)",
            {{"CREATED", N18Now()}, {"NAME", Name}, {"ID", ID}});
    return ID;
}

// The rights to look at documents and master data, and those
// for the reports below 2370, as far as he lacks them.
QStringList MissingAuditorRights(int UserID)
{
    return FillStringsFromQuery(
        R"(WITH RECURSIVE REPORTS AS (
               SELECT ID FROM OBJECT WHERE ID = 2370
               UNION ALL
               SELECT O.ID FROM REPORTS R JOIN OBJECT O ON O.PARENT_ID = R.ID)
           SELECT W.ID
           FROM (SELECT ID FROM REPORTS
                 UNION
                 SELECT ID FROM OBJECT
                 WHERE ID IN (200, 202, 203, 204, 205, 2200, 2201, 2202, 2205, 2206, 2240, 2330, 2331, 2333, 2335, 2339,
                              2530, 2540, 2565, 2570, 2575, 2577, 2586)) W
           WHERE NOT EXISTS (SELECT 1 FROM LICENCE WHERE USER_ID = :USER_ID AND OBJECT_ID = W.ID AND IS_GRANTED = 'T'))",
        "ID", {{"USER_ID", UserID}});
}

void GrantN18AuditorRights(int UserID)
{
    for (const QString& Right : MissingAuditorRights(UserID)) {
        const TParams Grant{{"USER_ID", UserID}, {"OBJECT_ID", Right.toInt()}};
        if (ExecSQL("UPDATE LICENCE SET IS_GRANTED = 'T' WHERE USER_ID = :USER_ID AND OBJECT_ID = :OBJECT_ID",
                    Grant) > 0)
            continue;
        const int ID = NextID("LICENCE_ID");
        ExecSQL(R"(INSERT INTO LICENCE (ID, USER_ID, OBJECT_ID, IS_GRANTED, SEC)
                   VALUES (:ID, :USER_ID, :OBJECT_ID, 'T', :SEC))",
                Grant + TParams{{"ID", ID}, {"SEC", RightsCheckValue(ID, UserID)}});
    }
}

int EnsureAuditorRow(const QString& Name, int GroupID, const QString& Password)
{
    const int Known = FindAppUserByName(Name);
    const int ID = Known >= 0 ? Known : CreateAppUser(Name, GroupID, Password);
    GrantN18AuditorRights(ID);
    return ID;
}

} // namespace

void SetN18AuditorFlag(int UserID)
{
    IsN18AuditorLoggedIn = N18Mode && UserID != -1 && GetUserName(UserID) == AuditorName;
}

void EnsureN18AuditorUser()
{
    if (!N18Mode || !CheckN18DatabaseSchema())
        return;
    const QString Password = AuditorPassword();
    ChangeDatabase({lkSettings}, [&] {
        const TParams User{
            {"ID", EnsureAuditorRow(AuditorName, EnsureAuditorRow(AuditorGroupName, 0, {}), Password)}};
        if (!Password.isEmpty() &&
            !IsNoteOf(GetQueryValue("SELECT PWD2 FROM APP_USER WHERE ID = :ID", User).toByteArray(),
                      Password))
            ExecSQL("UPDATE APP_USER SET PWD = :PWD, PWD2 = :NOTE WHERE ID = :ID",
                    User + TParams{{"PWD", ScrambleText(Password)}, {"NOTE", NoteOfPassword(Password)}});
    });
}
