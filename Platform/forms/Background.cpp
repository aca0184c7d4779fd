#include "Platform/forms/Background.h"

#include "Platform/forms/HeldTimers.h"
#include "Platform/values/Errors.h"

#include <QCoreApplication>
#include <QPointer>
#include <QThread>

namespace {

// Ends with the program, and no thread outlives it.
class TBackgroundThreads : public QObject {
public:
    using QObject::QObject;

    ~TBackgroundThreads() override
    {
        const auto Threads = findChildren<QThread*>();
        for (QThread* Thread : Threads)
            Thread->requestInterruption();
        for (QThread* Thread : Threads)
            Thread->wait();
    }

    static TBackgroundThreads& Instance()
    {
        static QPointer<TBackgroundThreads> Threads;
        if (!Threads)
            Threads = new TBackgroundThreads(qApp);
        return *Threads;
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
