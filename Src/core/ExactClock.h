#pragma once

#include <QDateTime>
#include <QDeadlineTimer>

#include <functional>
#include <future>
#include <optional>

// The workstation's clock, corrected by a time server as Ordinance N-18 wants. A measurement holds for twenty
// minutes; after a failed one the workstation's own time counts for ten. Only the first one, and the one
// after somebody has set the workstation's clock, are waited for: no sale stands still for a time server.
class TExactClock {
public:
    struct TSources {
        std::function<QDateTime()> Local;
        std::function<qint64()> Uptime;     // milliseconds that nobody can set
        std::function<QDateTime()> Server;  // invalid without an answer; runs on another thread
        std::function<QDateTime()> Witness; // another server, without which a large difference isn't believed
    };

    explicit TExactClock(TSources Sources) : FSources(std::move(Sources)) {}

    QDateTime Now();
    void RefreshN18TimeOffset(); // asks, and leaves the waiting to the next who wants to know the time
    qint64 Correction() const { return FOffset.value_or(0); }

private:
    void BeginQuery();
    void TakeAnswer();

    TSources FSources;
    std::future<std::optional<qint64>> FAnswer;
    QDeadlineTimer FPatience{0};   // how long the answer is awaited
    std::optional<qint64> FOffset; // the server's time less the local one
    QDateTime FLastQuery;
    qint64 FUptimeAtLastQuery = 0;
};

// Switched off while a file of the fund is applied.
inline bool N18TimeSyncEnabled = true;

// From now on N18Now is exact, where N-18 holds.
void InstallExactClock();

// The time server answers, or lets us wait, while the user still logs in.
void AskForExactTime();

// What the time servers add to this computer's clock, in milliseconds.
qint64 ClockCorrection();

// Tells the database how far its clock is from the program's:
// the variable ClientSysTimestampDelta, in milliseconds.
void ResyncClientTimestampDelta();
void SetDBSessionContext(const QString& Name, const QString& Value);
