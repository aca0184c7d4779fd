#include "Src/core/users/UserRights.h"

#include "Platform/db/Statement.h"
#include "Platform/forms/Action.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/ProgramClock.h"

#include <QSet>

#include <algorithm>
#include <optional>

namespace {

struct TGrant {
    bool IsGranted;
    QVariant Start, End; // null: no end to that side

    bool Holds() const
    {
        if (!IsGranted || (Start.isNull() && End.isNull()))
            return IsGranted;
        const QDateTime Now = N18Now();
        return (Start.isNull() || Start.toDateTime() < Now) && (End.isNull() || End.toDateTime() > Now);
    }
};
using TGrants = QHash<int, QList<TGrant>>; // by their rights

TGrants Cache;

TGrants ReadGrants(int UserID, std::optional<int> Only = {})
{
    TGrants Grants;
    ForEachRow(DM->MainTransaction,
               "SELECT OBJECT_ID, IS_GRANTED, PERIOD_START, PERIOD_END FROM LICENCE WHERE USER_ID" +
                   BuildUserIdClause(UserID) + (Only ? " AND OBJECT_ID = :ONLY" : ""),
               Only ? TParams{{"ONLY", *Only}} : TParams(), [&](const TStatement& Row) {
                   Grants[Row.Value(0).toInt()] += {Row.Value(1) == "T", Row.Value(2), Row.Value(3)};
               });
    return Grants;
}

bool Holds(const TGrants& Grants, int Right)
{
    const auto Found = Grants.constFind(Right);
    return Found != Grants.cend() && std::ranges::all_of(*Found, &TGrant::Holds);
}

} // namespace

QSet<int> RightsOf(int UserID)
{
    const TGrants Grants = ReadGrants(UserID);
    QSet<int> Held;
    for (auto Right = Grants.keyBegin(); Right != Grants.keyEnd(); ++Right)
        if (Holds(Grants, *Right))
            Held.insert(*Right);
    return Held;
}

bool UserHasRight(int UserID, int Right)
{
    return Holds(ReadGrants(UserID, Right), Right);
}

void LoadRightsCache(int UserID)
{
    Cache.clear();
    if (UserID > 0)
        Cache = ReadGrants(UserID);
}

bool HasRight(int Right)
{
    return Holds(Cache, Right);
}

QDateTime NextChangeOfRights()
{
    QDateTime Next;
    const QDateTime Now = N18Now();
    for (const QList<TGrant>& Grants : std::as_const(Cache))
        for (const TGrant& Grant : Grants)
            for (const QVariant& Moment : {Grant.Start, Grant.End})
                if (const QDateTime Change = Moment.toDateTime();
                    Change >= Now && !(Next.isValid() && Next < Change))
                    Next = Change;
    return Next;
}

void InstallRights()
{
    TAction::IsAllowed = HasRight;
}

QString BuildUserIdClause(int UserID)
{
    QHash<int, int> GroupOf;
    ForEachRow(DM->MainTransaction, "SELECT ID, GROUP_ID FROM APP_USER WHERE GROUP_ID IS NOT NULL", {},
               [&](const TStatement& Row) { GroupOf[Row.Value(0).toInt()] = Row.Value(1).toInt(); });
    QStringList Chain{QString::number(UserID)};
    for (int Group = GroupOf.value(UserID); Group && !Chain.contains(QString::number(Group));
         Group = GroupOf.value(Group))
        Chain += QString::number(Group);
    return Chain.size() == 1 ? "=" + Chain.first() : " IN (" + Chain.join(',') + ")";
}

int CreateReportRight(int ParentID, const QString& Name, const QString& Comment)
{
    const int Right = NextID("OBJECT_ID");
    ExecSQL("INSERT INTO OBJECT VALUES (:ID, :PARENT_ID, :NAME, :COMMENT, :SEC)",
            {{"ID", Right},
             {"PARENT_ID", ParentID},
             {"NAME", Name},
             {"COMMENT", Comment.trimmed().isEmpty() ? QVariant() : Comment},
             {"SEC", RightsCheckValue(Right, ParentID)}});
    for (const int Group : {1, 3}) {
        const int Grant = NextID("LICENCE_ID");
        ExecSQL(R"(
            INSERT INTO LICENCE
            VALUES (:ID, :USER_ID, :OBJECT_ID, 'T', NULL, NULL, 'Право да се манипулира справката',
                :SEC))",
                {{"ID", Grant},
                 {"USER_ID", Group},
                 {"OBJECT_ID", Right},
                 {"SEC", RightsCheckValue(Grant, Group)}});
    }
    return Right;
}

int RightsCheckValue(int ID, int OtherID)
{
    return static_cast<int>((qint64(ID) * 16807 + qint64(OtherID) * 48271 + 20011) % 2147483647);
}

// The server compares: only the answer travels.
bool CheckRightsIntegrity()
{
    const QString Wrong = R"(
        WHERE SEC IS DISTINCT FROM MOD(CAST(ID AS BIGINT) * 16807 + COALESCE(%1, 0) * 48271 + 20011,
            2147483647))";
    return !QueryHasRows("SELECT ID FROM APP_USER" + Wrong.arg("GROUP_ID") +
                         " UNION ALL SELECT ID FROM LICENCE" + Wrong.arg("USER_ID") +
                         " OR PERIOD_END <= PERIOD_START UNION ALL SELECT ID FROM OBJECT" +
                         Wrong.arg("PARENT_ID"));
}
