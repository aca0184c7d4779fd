#include "Src/core/users/UserRights.h"
#include "Src/core/ProgramClock.h"
#include "Tests/Support/Pharmacy.h"

namespace {

// Ivan belongs to the pharmacists, and these to the staff.
enum { Pharmacists = 3, Staff = 4, Manager = 11, Ivan = 12, Stefan = 14 };

using UserRights = TPharmacyTest;

} // namespace

TEST_F(UserRights, AreGrantedAndDeniedAlongTheGroups)
{
    constexpr int Right = 2400;
    const QDateTime Now = N18Now(), Past = Now.addDays(-1), Future = Now.addDays(1);
    struct TGrant {
        int UserID;
        const char* IsGranted;
        QDateTime Start = {}, End = {};
    };
    const struct {
        const char* Case;
        std::vector<TGrant> Grants;
        bool Held;
    } Cases[] = {
        {"nobody grants it", {}, false},
        {"the top group does", {{Staff, "T"}}, true},
        {"another user has it", {{Stefan, "T"}}, false},
        {"the user is denied what his group has", {{Staff, "T"}, {Ivan, "F"}}, false},
        {"a group is denied what the user has", {{Staff, "F"}, {Ivan, "T"}}, false},
        {"within its period", {{Ivan, "T", Past, Future}}, true},
        {"its period is over", {{Ivan, "T", {}, Past}}, false},
        {"its period is to come, beside a lasting one",
         {{Pharmacists, "T", Future, {}}, {Staff, "T"}},
         false},
    };
    for (const auto& [Case, Grants, Held] : Cases) {
        SCOPED_TRACE(Case);
        Change("DELETE FROM LICENCE WHERE OBJECT_ID = :ID", {{"ID", Right}});
        for (const TGrant& Grant : Grants)
            Change(R"(INSERT INTO LICENCE
                      VALUES (:ID, :USER_ID, :OBJECT_ID, :IS_GRANTED, :PERIOD_START, :PERIOD_END, '',
                        0))",
                   {{"ID", NextID("LICENCE_ID")},
                    {"USER_ID", Grant.UserID},
                    {"OBJECT_ID", Right},
                    {"IS_GRANTED", Grant.IsGranted},
                    {"PERIOD_START", Grant.Start.isNull() ? QVariant() : Grant.Start},
                    {"PERIOD_END", Grant.End.isNull() ? QVariant() : Grant.End}});
        EXPECT_EQ(UserHasRight(Ivan, Right), Held);
        LoadRightsCache(Ivan);
        EXPECT_EQ(HasRight(Right), Held);
    }
    EXPECT_TRUE(UserHasRight(Ivan, 200));
    EXPECT_TRUE(HasRight(200)) << "every right is kept";
}

TEST_F(UserRights, TheWayThroughTheGroupsEnds)
{
    EXPECT_EQ(BuildUserIdClause(Staff), "=4");
    EXPECT_EQ(BuildUserIdClause(Ivan), " IN (12,3,4)");
    Change("UPDATE APP_USER SET GROUP_ID = 3 WHERE ID = 4");
    EXPECT_EQ(BuildUserIdClause(Ivan), " IN (12,3,4)");
}

TEST_F(UserRights, ChangesFromOutsideAreNoticed)
{
    ASSERT_TRUE(CheckRightsIntegrity());
    int Report = 0;
    ChangeDatabase({}, [&] { Report = CreateReportRight(204, "Продажби по часове", " "); });
    EXPECT_TRUE(CheckRightsIntegrity());
    EXPECT_TRUE(UserHasRight(Manager, Report));
    EXPECT_TRUE(UserHasRight(Ivan, Report));
    EXPECT_FALSE(UserHasRight(Stefan, Report));

    for (const char* Sql :
         {"UPDATE APP_USER SET GROUP_ID = 1 WHERE ID = 14", // Stefan makes himself an administrator
          "UPDATE LICENCE SET USER_ID = 14 WHERE USER_ID = 1 AND OBJECT_ID = 2570",
          "UPDATE OBJECT SET PARENT_ID = NULL WHERE ID = 2570",
          "UPDATE LICENCE SET PERIOD_START = CURRENT_DATE, PERIOD_END = CURRENT_DATE WHERE ID = 1"}) {
        const auto Tampering = [&] {
            ExecSQL(Sql);
            EXPECT_FALSE(CheckRightsIntegrity()) << Sql;
            throw EAbort();
        };
        EXPECT_THROW(ChangeDatabase({}, Tampering), EAbort);
    }
}
