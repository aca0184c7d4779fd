#include "Platform/forms/Background.h"

#include "Platform/forms/HeldTimers.h"
#include "Platform/values/Errors.h"

#include <QCoreApplication>
#include <QPointer>
#include <QThread>

namespace {

// No thread outlives the program. They end as it quits: once its last object goes, Qt delivers no events any
// more, and whoever still awaited a server would do so for ever.
class TBackgroundThreads : public QObject {
public:
    explicit TBackgroundThreads(QObject* Owner) : QObject(Owner)
    {
        connect(qApp, &QCoreApplication::aboutToQuit, this, [this] { End(); });
    }
    ~TBackgroundThreads() override { End(); }

    static TBackgroundThreads& Instance()
    {
        static QPointer<TBackgroundThreads> Threads;
        if (!Threads)
            Threads = new TBackgroundThreads(qApp);
        return *Threads;
    }

private:
    void End() const
    {
        const auto Threads = findChildren<QThread*>();
        for (QThread* Thread : Threads)
            Thread->requestInterruption();
        for (QThread* Thread : Threads)
            Thread->wait();
    }
};

} // namespace

void RunInBackground(QObject* Owner, const std::function<void()>& Work, const std::function<void()>& Sequel)
{
    QThread* Thread = QThread::create(Work);
    Thread->setParent(&TBackgroundThreads::Instance());
    QObject::connect(Thread, &QThread::finished, &TBackgroundThreads::Instance(),
                     [Thread, Sequel, Owner = QPointer(Owner)] {
                         Thread->deleteLater();
                         if (Owner)
                             CallSoon(Owner, Sequel);
                     });
    Thread->start(QThread::LowPriority);
}

void StopIfNobodyWaits()
{
    if (QThread::currentThread()->isInterruptionRequested())
        throw EAbort();
}
