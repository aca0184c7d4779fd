#include "Platform/db/DatabaseEvents.h"

#include "Platform/db/DatabaseError.h"
#include "Platform/db/Handles.h"
#include "Platform/forms/Guard.h"
#include "Platform/values/CodePages.h"

#include <QSemaphore>

#include <atomic>
#include <mutex>

// The library calls this from a thread of its own, once
// for every request, and may do so while the owner goes.
class TDatabaseEvents::TListener : public Fb::IEventCallbackImpl<TListener, Fb::TStatus> {
public:
    explicit TListener(TDatabaseEvents& Owner) : FOwner(&Owner) {}

    void addRef() override { ++FReferences; }
    int release() override
    {
        const int Left = --FReferences;
        if (Left == 0)
            delete this;
        return Left;
    }

    void eventCallbackFunction(unsigned Length, const unsigned char* Counts) override
    {
        const std::lock_guard Guard(FMutex);
        if (!FOwner || Length == 0)
            return;
        const QByteArray Copy(reinterpret_cast<const char*>(Counts), static_cast<int>(Length));
        QMetaObject::invokeMethod(
            FOwner, [Owner = FOwner, Copy] { Owner->Arrived(Copy); }, Qt::QueuedConnection);
        Answers.release();
    }

    void Forget()
    {
        const std::lock_guard Guard(FMutex);
        FOwner = nullptr;
    }

    Fb::TRef<Fb::IEvents> Request;
    QSemaphore Answers;

private:
    std::atomic<int> FReferences = 1;
    std::mutex FMutex;
    TDatabaseEvents* FOwner;
};

TDatabaseEvents::TDatabaseEvents(TDatabase& Database, QObject* Owner) : QObject(Owner), FDatabase(Database)
{
    connect(&Database, &TDatabase::Disconnecting, this, &TDatabaseEvents::StopListening);
    FTelling.setSingleShot(true);
    FTelling.callOnTimeout([this] { // not at once: the connection may be waiting for a lock
        Guarded([this] { Wait(); });
        for (const auto& [Name, Count] : std::exchange(FNews, {}))
            emit Happened(Name, Count);
    });
}

TDatabaseEvents::~TDatabaseEvents()
{
    StopListening();
}

void TDatabaseEvents::Listen(const QStringList& Names)
{
    StopListening();
    FRequest = QByteArray(1, 1);
    for (const QString& Name : Names) {
        const QByteArray Bytes = ToWin1251(Name);
        FRequest += static_cast<char>(Bytes.size());
        FRequest += Bytes;
        FRequest += QByteArray(4, 0);
    }
    FFirst = true;
    FListener = {new TListener(*this), [](TListener* Listener) { Listener->release(); }};
    Wait();
    constexpr int AtMostMs = 5000;
    FListener->Answers.tryAcquire(1, AtMostMs); // events before the first answer aren't told
}

void TDatabaseEvents::StopListening()
{
    if (!FListener)
        return;
    FListener->Forget();
    FTelling.stop();
    if (auto Request = std::move(FListener->Request)) {
        Fb::TStatus Status;
        try {
            Request->cancel(&Status);
            (void)Request.release();      // a cancelled request gives its reference back
        } catch (const EDatabaseError&) { // the connection is gone, and the request with it
        }
    }
    FListener.reset();
}

void TDatabaseEvents::Wait()
{
    FListener->Request.reset(); // over the network, a new request takes the place of the answered one
    TServerCall Status = FDatabase.FHandle->Call();
    FListener->Request.reset(FDatabase.FHandle->Attachment->queEvents(
        &Status, FListener.get(), static_cast<unsigned>(FRequest.size()),
        reinterpret_cast<const unsigned char*>(FRequest.constData())));
}

// The server answers with the counts of all events since it
// started; the first answer only tells where to count from.
void TDatabaseEvents::Arrived(const QByteArray& Counts)
{
    if (!FListener || Counts.size() != FRequest.size())
        return;
    for (int At = 1; At < Counts.size();) {
        const int Length = static_cast<uchar>(Counts[At]);
        const QByteArray Name = Counts.mid(At + 1, Length);
        At += 1 + Length;
        const quint32 Difference = qFromLittleEndian<quint32>(Counts.constData() + At) -
                                   qFromLittleEndian<quint32>(FRequest.constData() + At);
        if (Difference && !FFirst)
            FNews.append({FromWin1251(Name), static_cast<int>(Difference)});
        At += 4;
    }
    FRequest = Counts;
    FFirst = false;
    FTelling.start(0);
}
