#include "Platform/db/BackgroundSelect.h"

#include "Platform/forms/HeldTimers.h"
#include "Platform/values/Errors.h"

#include <QThread>

#include <atomic>

struct TBackgroundSelect::TConnection {
    TDatabase Database;
    TTransaction Transaction{Database};
    std::atomic<bool> IsReady = false;
    std::atomic<bool> IsStopped = false;
};

TBackgroundSelect::~TBackgroundSelect()
{
    Stop();
    if (FThread)
        FThread->wait();
}

void TBackgroundSelect::Start(const QString& Sql, const QHash<QString, QVariant>& Params)
{
    Stop();
    FWanted = {Sql, Params};
    if (!FWorking)
        Run();
}

void TBackgroundSelect::Stop()
{
    FWanted.reset();
    ++FNumber;
    if (FWorking && !FWorking->IsStopped.exchange(true) && FWorking->IsReady)
        FWorking->Database.CancelWork();
}

void TBackgroundSelect::Run()
{
    for (std::shared_ptr<TConnection>& Each : FConnections) {
        if (!Each)
            Each = std::make_shared<TConnection>();
        if (Each.use_count() == 1) {
            FWorking = Each;
            break;
        }
    }
    FWorking->IsStopped = false;
    FThread.reset(QThread::create([this, Connection = FWorking, Request = *FWanted, Number = FNumber] {
        auto Rows = std::make_shared<TFound>(Select(Connection, FDatabase, Request));
        CallSoon(this, [this, Number, Rows] { Finished(Number, *Rows); });
    }));
    FThread->start();
}

void TBackgroundSelect::Finished(quint64 Number, TFound& Rows)
{
    FThread->wait();
    FThread.reset();
    FWorking.reset();
    if (Number == FNumber) {
        FWanted.reset();
        emit Found(Rows);
        return;
    }
    Rows = {};
    if (FWanted)
        Run();
}

// No failure is told here: the program meets it itself when it selects the same on its own connection.
TBackgroundSelect::TFound TBackgroundSelect::Select(const std::shared_ptr<TConnection>& Connection,
                                                    const TDatabase& Like, const TRequest& Request)
{
    TFound Found;
    try {
        if (Connection->IsReady) {
            Connection->Database.TakeLateStop();
        } else {
            Connection->Database.ConnectLike(Like);
            Connection->Database.WatchServer();
        }
        Connection->IsReady = true;
        if (Connection->IsStopped) // the stop came when there was nothing to cancel yet
            return Found;
        Found.Transaction = {Connection, &Connection->Transaction};
        auto Statement = std::make_unique<TStatement>(Connection->Transaction, Request.Sql);
        for (const QString& Name : Statement->ParameterNames())
            Statement->Bind(Name, Request.Params.value(Name));
        Statement->Execute();
        Found.Rows.Reset(Statement->Columns());
        while (Found.HasMore && Found.Rows.Count() < FirstRows && !Connection->IsStopped) {
            Found.HasMore = Statement->Fetch();
            if (Found.HasMore)
                Found.Rows.Add(*Statement);
        }
        Found.Statement = std::move(Statement);
    } catch (const EError&) {
        Found.Statement.reset();
    }
    return Found;
}
