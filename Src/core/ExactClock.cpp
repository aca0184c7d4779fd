#include "Src/core/ExactClock.h"

#include "Platform/db/DatabaseError.h"
#include "Platform/system/TimeServer.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/N18Mode.h"
#include "Src/core/ProgramClock.h"

#include <thread>

namespace {

constexpr std::chrono::milliseconds TimeServerPatience(5000);

void SetClientTimestampDelta(const QDateTime& Now)
{
    if (DM && DM->MainDatabase.IsConnected())
        SetDBSessionContext("ClientSysTimestampDelta", QString::number(GetServerTime().msecsTo(Now)));
}

} // namespace

QDateTime TExactClock::Now()
{
    constexpr qint64 Minute = 60000, Drift = 2000;
    const qint64 Passed = FSources.Uptime() - FUptimeAtLastQuery;
    if (!FLastQuery.isValid() || std::abs(FLastQuery.msecsTo(FSources.Local()) - Passed) > Drift)
        RefreshN18TimeOffset();
    else if (Passed >= (FOffset ? 20 : 10) * Minute)
        BeginQuery();
    TakeAnswer();
    return FSources.Local().addMSecs(FOffset.value_or(0));
}

void TExactClock::RefreshN18TimeOffset()
{
    FOffset.reset();
    BeginQuery();
    FPatience.setRemainingTime(TimeServerPatience);
}

void TExactClock::BeginQuery()
{
    FLastQuery = FSources.Local();
    FUptimeAtLastQuery = FSources.Uptime();
    std::packaged_task Query([Sources = FSources]() -> std::optional<qint64> {
        constexpr qint64 FewMinutes = 5 * 60000;
        const auto OffsetBy = [&](const std::function<QDateTime()>& Server) -> std::optional<qint64> {
            const QDateTime Exact = Server();
            if (!Exact.isValid() || Exact.date().year() < 2019)
                return {};
            return Sources.Local().msecsTo(Exact);
        };
        const std::optional<qint64> Offset = OffsetBy(Sources.Server);
        if (!Offset || std::abs(*Offset) <= FewMinutes)
            return Offset;
        const std::optional<qint64> Second = OffsetBy(Sources.Witness);
        return Second && std::abs(*Second - *Offset) <= FewMinutes ? Offset : std::nullopt;
    });
    FAnswer = Query.get_future();
    std::thread(std::move(Query)).detach();
}

void TExactClock::TakeAnswer()
{
    if (!FAnswer.valid() ||
        FAnswer.wait_for(FPatience.remainingTimeAsDuration()) != std::future_status::ready)
        return;
    FOffset = FAnswer.get();
    if (FOffset)
        try {
            SetClientTimestampDelta(FSources.Local().addMSecs(*FOffset));
        } catch (const EDatabaseError&) { // the time is known all the same
        }
}

static TExactClock& WorkstationClock()
{
    constexpr quint16 SNTP = 123;
    static TExactClock Clock({
        .Local = [] { return QDateTime::currentDateTime(); },
        .Uptime = [] { return QDeadlineTimer::current().deadline(); },
        .Server = [] { return QueryTimeServer("bg.pool.ntp.org", SNTP, TimeServerPatience.count()); },
        .Witness = [] { return QueryTimeServer("europe.pool.ntp.org", SNTP, TimeServerPatience.count()); },
    });
    return Clock;
}

void InstallExactClock()
{
    ProgramClock = [] {
        return N18Mode && N18TimeSyncEnabled ? WorkstationClock().Now() : QDateTime::currentDateTime();
    };
}

qint64 ClockCorrection()
{
    return N18Mode && N18TimeSyncEnabled ? WorkstationClock().Correction() : 0;
}

void AskForExactTime()
{
    if (N18Mode)
        WorkstationClock().RefreshN18TimeOffset();
}

void ResyncClientTimestampDelta()
{
    if (N18Mode)
        SetClientTimestampDelta(N18Now());
}

void SetDBSessionContext(const QString& Name, const QString& Value)
{
    GetQueryValue("SELECT RDB$SET_CONTEXT('USER_SESSION', :NAME, :DATA) FROM RDB$DATABASE",
                  {{"NAME", Name.left(80)}, {"DATA", Value.left(255)}});
}
