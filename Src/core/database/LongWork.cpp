#include "Src/core/database/LongWork.h"

#include "Library/messages/WaitForm.h"
#include "Platform/db/Database.h"
#include "Platform/values/Errors.h"

#include <QCoreApplication>
#include <QThread>

void DoLongWork(TDatabase& Database, const QString& Message, const std::function<void()>& Work)
{
    constexpr int Unnoticed = 200, Turn = 20; // ms
    TDVExecWaitForm Wait(Message);
    Wait.acCancel->setText("&Откажи");
    std::exception_ptr Failure;
    const std::unique_ptr<QThread> Worker(QThread::create([&] {
        try {
            Work();
        } catch (...) {
            Failure = std::current_exception();
        }
    }));
    Worker->start();
    if (!Worker->wait(Unnoticed)) {
        Wait.pbProgress->setRange(0, 0);
        Wait.SetShowProgress(true);
        Wait.SetAllowCancel(true);
        Wait.Show();
    }
    // A stop that comes between two statements meets nothing, so it is repeated.
    while (!Worker->wait(Turn)) {
        QCoreApplication::processEvents();
        if (Wait.Cancelled())
            Database.CancelWork();
    }
    if (Wait.Cancelled()) {
        Database.TakeLateStop();
        throw EAbort();
    }
    if (Failure)
        std::rethrow_exception(Failure);
}

void ChangeDatabase(const QString& Title, const std::vector<TLock>& Locks,
                    const std::function<void(const TProgress& Progress)>& Work)
{
    TDVExecWaitForm Wait(Title);
    Wait.acCancel->setText("&Откажи");
    Wait.SetAllowCancel(true);
    Wait.Show();
    ChangeDatabase(Locks, [&] {
        Work([&](qint64 Done, qint64 Total) {
            Wait.SetProgress(Done, Total);
            if (Wait.Cancelled())
                throw EAbort();
        });
        Wait.SetAllowCancel(false); // nobody can give up a commit
    });
}
