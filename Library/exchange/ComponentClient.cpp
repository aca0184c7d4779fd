#include "Library/exchange/ComponentClient.h"

#include "Platform/forms/Background.h"

#include <QEventLoop>
#include <QScopeGuard>
#include <QSemaphore>
#include <QTcpSocket>
#include <QtEndian>
#include <QThread>
#include <QTimer>

namespace {

constexpr quint32 MostBytes = 64 << 20;
constexpr int HeadSize = 4;

QString ReasonOf(QAbstractSocket::SocketError Error, const QString& Text)
{
    switch (Error) {
    case QAbstractSocket::ConnectionRefusedError:
        return "Сървърът не приема връзка.";
    case QAbstractSocket::HostNotFoundError:
        return "Няма сървър с този адрес. Проверете настройките и връзката с мрежата.";
    case QAbstractSocket::SocketTimeoutError:
        return "Сървърът не отговори навреме.";
    case QAbstractSocket::RemoteHostClosedError:
        return "Сървърът прекъсна връзката, преди да отговори.";
    default:
        return Text;
    }
}

// One exchange from connecting to the last byte of the reply, in a thread of its own. The command waits until
// the one who asked lets it go.
class TExchange {
public:
    TExchange(const TComponentClient& Client, const QByteArray& Command) : FClient(Client), FCommand(Command)
    {}

    void Run()
    {
        QTcpSocket Socket;
        QTimer Silence, Total;
        QEventLoop Loop;
        const auto Fail = [&](QAbstractSocket::SocketError Error) {
            if (!IsComplete())
                Failure = ReasonOf(Error, Socket.errorString());
            Loop.quit();
        };
        for (QTimer* Limit : {&Silence, &Total}) {
            Limit->setSingleShot(true);
            QObject::connect(Limit, &QTimer::timeout, [&] { Fail(QAbstractSocket::SocketTimeoutError); });
        }
        QObject::connect(&Socket, &QAbstractSocket::errorOccurred, Fail);
        QObject::connect(&Socket, &QAbstractSocket::bytesWritten, [&] { Silence.start(); });
        QObject::connect(&Socket, &QAbstractSocket::connected, [&] {
            Silence.stop();
            IsConnected.release();
            MaySend.acquire();
            Silence.start(FClient.ReadTimeout);
            if (FClient.TotalTimeout > 0)
                Total.start(FClient.TotalTimeout);
            if (!IsGivenUp)
                Socket.write(Frame());
        });
        QObject::connect(&Socket, &QIODevice::readyRead, [&] {
            Silence.start();
            Reply += Socket.readAll();
            if (IsComplete() || HasFalseLength())
                Loop.quit();
        });
        Silence.start(FClient.ConnectTimeout);
        Socket.connectToHost(FClient.Host, static_cast<quint16>(FClient.Port));
        Loop.exec();
        Socket.abort();
    }

    quint32 ReplySize() const
    {
        return Reply.size() < HeadSize ? 0 : qFromBigEndian<quint32>(Reply.constData());
    }
    bool HasFalseLength() const
    {
        return Reply.size() >= HeadSize && (ReplySize() == 0 || ReplySize() > MostBytes);
    }
    bool IsComplete() const
    {
        return Reply.size() >= HeadSize && static_cast<quint32>(Reply.size() - HeadSize) >= ReplySize();
    }

    QSemaphore IsConnected, MaySend;
    std::atomic<bool> IsGivenUp = false;
    QByteArray Reply;
    QString Failure;

private:
    QByteArray Frame() const
    {
        QByteArray Head(HeadSize, 0);
        qToBigEndian(static_cast<quint32>(FCommand.size()), Head.data());
        return Head + FCommand;
    }

    const TComponentClient& FClient;
    const QByteArray FCommand;
};

} // namespace

TComponent TComponentClient::Ask(const TComponent& Command, const QString& ReplyClass) const
{
    TExchange Exchange(*this, FProtocol.Write(Command));
    bool IsSent = false;
    {
        const std::unique_ptr<QThread> Thread(QThread::create([&] { Exchange.Run(); }));
        const auto End = qScopeGuard([&] {
            Exchange.IsGivenUp = true;
            Exchange.MaySend.release();
            Thread->quit();
            Thread->wait();
        });
        Thread->start();
        while (!Thread->wait(QDeadlineTimer(10))) {
            if (!IsSent || !MustArrive)
                StopIfNobodyWaits();
            if (OnWaiting)
                OnWaiting(IsSent);
            if (!IsSent && Exchange.IsConnected.tryAcquire()) {
                IsSent = true;
                Exchange.MaySend.release();
            }
        }
    }
    if (!IsSent)
        throw ENotConnected(Exchange.Failure);
    if (!Exchange.Failure.isEmpty())
        throw EError(Exchange.Failure);
    if (Exchange.HasFalseLength())
        throw EError("Отговорът на сървъра има невъзможна дължина.");
    const TComponent Reply = FProtocol.Read(Exchange.Reply.mid(HeadSize, Exchange.ReplySize()));
    if (Reply.Class != ReplyClass)
        throw EError(QString("Сървърът отговори с %1 вместо с %2.").arg(Reply.Class, ReplyClass));
    return Reply;
}
