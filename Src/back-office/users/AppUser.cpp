#include "Src/back-office/users/AppUser.h"

#include "Src/core/codes/Identifiers.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/RecordTable.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/users/Login.h"
#include "Src/core/users/Scramble.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/users/Users.h"
#include "Src/settings/SettingsNews.h"

namespace {

constexpr int LastBuiltInRow = 10; // the program knows these groups by their numbers or names

const TRecordTable UserTable{"APP_USER", {"ID", "NAME", "USER_UIN", "COMMENT"}};
const TRecordTable EmployeeTable{"N18_APP_USER", {"ID", "FULL_NAME", "EMPLOYEE_POSITION_ID"}};

// Whether a user can log in and change users for good: a right that runs out one day doesn't count.
bool AdministersForGood(int UserID)
{
    return UserHasRight(UserID, raWork) && UserHasRight(UserID, raEditUsers) &&
           !QueryHasRows(
               "SELECT 1 FROM LICENCE WHERE PERIOD_END IS NOT NULL AND OBJECT_ID IN (:LOG_IN, :EDIT) AND USER_ID" +
                   BuildUserIdClause(UserID),
               {{"LOG_IN", raWork}, {"EDIT", raEditUsers}});
}

TKeyItems WithNone(TKeyItems Items)
{
    Items.insert(Items.begin(), {"(няма)", 0});
    return Items;
}

// The groups that a group can stand under: all but itself and those below it.
TKeyItems GroupsOutside(int ID)
{
    return FillKeyedListsFromQuery(R"(WITH RECURSIVE BRANCH AS (
                                          SELECT ID FROM APP_USER WHERE ID = :ID
                                          UNION ALL
                                          SELECT U.ID FROM BRANCH B JOIN APP_USER U ON U.GROUP_ID = B.ID)
                                      SELECT ID, NAME
                                      FROM APP_USER
                                      WHERE PWD IS NULL AND ID NOT IN (SELECT ID FROM BRANCH)
                                      ORDER BY NAME)",
                                   "ID", "NAME", {{"ID", ID}});
}

bool IsNamedInDocuments(int UserID)
{
    const QStringList Tables = FillStringsFromQuery(R"(SELECT TRIM(RDB$RELATION_NAME) NAME
                                                       FROM RDB$RELATION_FIELDS
                                                       WHERE RDB$FIELD_NAME = 'USER_ID'
                                                         AND RDB$RELATION_NAME NOT IN ('LICENCE', 'LOCKS'))",
                                                    "NAME");
    return std::ranges::any_of(
        Tables, [UserID](const QString& Table) { return RecordExistsByKey(Table, "USER_ID", UserID); });
}

} // namespace

void ChangeUsers(const std::function<void()>& Work)
{
    ChangeDatabase({lkSettings}, [&] {
        CheckStillAllowed(raEditUsers, "редактирате потребителите");
        Work();
        PostDatabaseEvent(SettingsEvent);
        if (std::ranges::none_of(TLogin().Users(), AdministersForGood, &TKeyItem::Key))
            throw EError(
                "Така никой няма да има безсрочно право да влиза в програмата и да редактира потребителите. "
                "Първо го дайте на друг потребител.");
    });
}

TDialogControls TAppUser::GetDialogControls() const
{
    const bool HasFixedName = IsGroup() && ID() > 0 && ID() <= LastBuiltInRow;
    TDialogControls Controls{
        {"NAME", "Име:", HasFixedName ? ReadOnly() : MaxLength(UserTable.TextLength("NAME"))},
        {"GROUP_ID", "Група:", WithNone(GroupsOutside(ID()))},
    };
    if (!IsGroup())
        Controls.insert(
            Controls.end(),
            {
                {"NewPassword", ID() > 0 ? "Нова парола:" : "Парола:", Password(), MaxLength(100)},
                {"NewPasswordAgain", "Повторете я:", Password(), MaxLength(100)},
                {"FULL_NAME", "Трите имена:", MaxLength(EmployeeTable.TextLength("FULL_NAME"))},
                {"EMPLOYEE_POSITION_ID", "Длъжност:",
                 WithNone(FillKeyedListsFromQuery("SELECT ID, NAME FROM N18_EMPLOYEE_POSITION ORDER BY NAME",
                                                  "ID", "NAME"))},
                {"USER_UIN", "УИН на фармацевта:", MaxLength(12)},
            });
    Controls.push_back({"COMMENT", "Забележка:", MaxLength(UserTable.TextLength("COMMENT"))});
    return Controls;
}

void TAppUser::Validate()
{
    SetNAME(NAME().trimmed());
    if (NAME().isEmpty())
        throw EInvalidProperty("NAME", "Въведете име!");
    if (QueryHasRows("SELECT 1 FROM APP_USER WHERE UPPER(NAME) = UPPER(:NAME) AND ID <> :ID",
                     {{"NAME", NAME()}, {"ID", ID()}}))
        throw EInvalidProperty("NAME", "Вече има потребител или група с това име.");
    if (!IsGroup() && ID() < 1 && NewPassword().isEmpty())
        throw EInvalidProperty("NewPassword", "Въведете парола!");
    CheckPasswordCanBeKept(NewPassword());
    if (NewPassword() != NewPasswordAgain())
        throw EInvalidProperty("NewPassword", "Двете пароли не съвпадат. Въведете ги отново.");
    if (!USER_UIN().isEmpty() && !IsValidDispenserUIN(USER_UIN()))
        throw EInvalidProperty("USER_UIN", "УИН се състои от 10 цифри.");
}

void TAppUser::Load(int ID)
{
    if (!UserTable.Load(*this, ID))
        throw EError("Записът вече е изтрит от друго работно място.");
    EmployeeTable.Load(*this, ID);
    const auto Row = OpenQuery("SELECT GROUP_ID, PWD FROM APP_USER WHERE ID = :ID", {{"ID", ID}});
    SetGROUP_ID(FStoredGroupID = Row->Field("GROUP_ID").AsInteger());
    SetIsGroup(Row->Field("PWD").IsNull());
}

void TAppUser::Save()
{
    ChangeUsers([this] {
        if (ID() > 0 &&
            GROUP_ID() == FStoredGroupID) // the user may have been moved to the former employees meanwhile
            SetGROUP_ID(
                GetQueryValue("SELECT GROUP_ID FROM APP_USER WHERE ID = :ID", {{"ID", ID()}}).toInt());
        UserTable.Store(*this);
        EmployeeTable.StoreRow(*this);
        const TParams User{{"ID", ID()}};
        ExecSQL("UPDATE APP_USER SET GROUP_ID = :GROUP_ID, SEC = :SEC WHERE ID = :ID",
                User + TParams{{"GROUP_ID", GROUP_ID() > 0 ? GROUP_ID() : QVariant()},
                               {"SEC", RightsCheckValue(ID(), GROUP_ID())}});
        ExecSQL("UPDATE N18_APP_USER SET N18_MODIFY_DATE = :MOMENT WHERE ID = :ID",
                User + TParams{{"MOMENT", N18Now()}});
        if (!NewPassword().isEmpty())
            ExecSQL("UPDATE APP_USER SET PWD = :PWD WHERE ID = :ID",
                    User + TParams{{"PWD", ScrambleText(NewPassword())}});
    });
}

void TAppUser::Delete(int ID)
{
    ChangeUsers([ID] {
        const TParams User{{"ID", ID}};
        if (ID <= LastBuiltInRow &&
            QueryHasRows("SELECT 1 FROM APP_USER WHERE ID = :ID AND PWD IS NULL", User))
            throw EError("Тази група е служебна и не може да бъде изтрита.");
        if (RecordExistsByKey("APP_USER", "GROUP_ID", ID))
            throw EError("В групата има потребители. Преместете ги в друга група, преди да я изтриете.");
        if (ID == GetCurrentUserID() || IsNamedInDocuments(ID))
            throw EError("Потребителят е работил с програмата и не може да бъде изтрит. "
                         "Преместете го в групата „Бивши служители“.");
        UserTable.Delete(ID);
    });
}

// A period is kept as its first moment and the midnight after its last day.
void TGrant::LoadFor(int UserID, int Right)
{
    const auto Row = OpenQuery("SELECT * FROM LICENCE WHERE USER_ID = :USER_ID AND OBJECT_ID = :OBJECT_ID",
                               {{"USER_ID", UserID}, {"OBJECT_ID", Right}});
    const QDateTime Start = Row->Field("PERIOD_START").AsDateTime(),
                    End = Row->Field("PERIOD_END").AsDateTime();
    SetUSER_ID(UserID);
    SetOBJECT_ID(Right);
    SetState(Row->IsEmpty() ? Inherited : IsTrue(Row->Field("IS_GRANTED").AsString()) ? Granted : Denied);
    SetHasPeriod(Start.isValid() || End.isValid());
    SetFirstDay(Start.isValid() ? Start.date() : N18Date());
    SetLastDay(End.isValid() ? End.addSecs(-1).date() : N18Date().addMonths(1));
}

TDialogControls TGrant::GetDialogControls() const
{
    return {
        {"State",
         "Правото е:", TKeyItems{{"както в групата", Inherited}, {"дадено", Granted}, {"отнето", Denied}}},
        {"HasPeriod", "Дадено е само за срок"},
        {"FirstDay", "От:", LooksAhead()},
        {"LastDay", "До, включително:", LooksAhead()},
    };
}

void TGrant::Validate()
{
    if (HasPeriod() && State() != Granted)
        throw EInvalidProperty("HasPeriod", "Срок може да има само дадено право.");
    if (HasPeriod() && LastDay() < FirstDay())
        throw EInvalidProperty("LastDay", "Краят на срока е преди началото му.");
}

void TGrant::Save()
{
    ChangeUsers([this] {
        const TParams Whose{{"USER_ID", USER_ID()}, {"OBJECT_ID", OBJECT_ID()}};
        ExecSQL("DELETE FROM LICENCE WHERE USER_ID = :USER_ID AND OBJECT_ID = :OBJECT_ID", Whose);
        if (State() == Inherited)
            return;
        const int ID = NextID("LICENCE_ID");
        ExecSQL(R"(INSERT INTO LICENCE (ID, USER_ID, OBJECT_ID, IS_GRANTED, PERIOD_START, PERIOD_END, SEC)
                   VALUES (:ID, :USER_ID, :OBJECT_ID, :IS_GRANTED, :PERIOD_START, :PERIOD_END, :SEC))",
                Whose + TParams{{"ID", ID},
                                {"IS_GRANTED", State() == Granted},
                                {"PERIOD_START", HasPeriod() ? FirstDay().startOfDay() : QVariant()},
                                {"PERIOD_END", HasPeriod() ? LastDay().addDays(1).startOfDay() : QVariant()},
                                {"SEC", RightsCheckValue(ID, USER_ID())}});
    });
}
