#include "Platform/http/HttpTransfer.h"

#include "Platform/http/HttpClient.h"

#include <QEventLoop>
#include <QNetworkAccessManager>
#include <QNetworkCookie>
#include <QNetworkCookieJar>
#include <QTimer>

namespace {

// A body that can't be read again. When a server takes a request and hangs up, the toolkit would send it a
// second time by itself: an order would count double.
class TBodyForOnce : public QIODevice {
public:
    explicit TBodyForOnce(const QByteArray& Bytes) : FBytes(Bytes)
    {
        open(QIODevice::ReadOnly | QIODevice::Unbuffered);
    }

    qint64 size() const override { return FBytes.size(); }
    bool seek(qint64) override { return false; }

protected:
    qint64 readData(char* Data, qint64 MaxSize) override
    {
        const QByteArray Next = FBytes.mid(FRead, MaxSize);
        std::ranges::copy(Next, Data);
        FRead += Next.size();
        return Next.size();
    }
    qint64 writeData(const char*, qint64) override { return -1; }

private:
    const QByteArray FBytes;
    qint64 FRead = 0;
};

bool IsSuccess(int Status)
{
    return Status >= 200 && Status < 300;
}

// The server's name and port: the rest of an address may hold what nobody should read on the screen.
QString ServerOf(const QUrl& Address)
{
    return Address.port() < 0 ? Address.host() : QString("%1:%2").arg(Address.host()).arg(Address.port());
}

QString Sentence(QNetworkReply::NetworkError Error)
{
    switch (Error) {
    case QNetworkReply::ProtocolUnknownError:
        return "Адресът на сървъра липсва или не е валиден. Проверете настройките.";
    case QNetworkReply::ConnectionRefusedError:
        return "Сървърът %1 не приема връзка. Проверете адреса му и дали е пуснат.";
    case QNetworkReply::HostNotFoundError:
        return "Не е намерен сървър %1. Проверете адреса му и връзката с мрежата.";
    case QNetworkReply::OperationCanceledError:
    case QNetworkReply::TimeoutError:
        return "Сървърът %1 не отговори навреме. Опитайте отново.";
    case QNetworkReply::RemoteHostClosedError:
    case QNetworkReply::ContentReSendError:
        return "Сървърът %1 прекъсна връзката, преди да отговори докрай. Опитайте отново.";
    case QNetworkReply::SslHandshakeFailedError:
        return "Няма защитена връзка със сървъра %1: %2";
    default:
        return "Грешка при връзка със сървъра %1: %2";
    }
}

} // namespace

void THTTPTransfer::Run()
{
    TBodyForOnce Body(FBody);
    QNetworkAccessManager Network;
    if (Cookies)
        Network.setCookieJar(Cookies);
    const std::unique_ptr<QNetworkReply> Reply(Network.sendCustomRequest(FRequest, FVerb, &Body));
    QEventLoop Loop;
    QObject::connect(Reply.get(), &QNetworkReply::finished, &Loop, &QEventLoop::quit);
    QObject::connect(Reply.get(), &QNetworkReply::readyRead, [&] { TakeAnswer(*Reply); });
    QObject::connect(Reply.get(), &QNetworkReply::downloadProgress, [&](qint64 Received, qint64 Expected) {
        Done = Received;
        Total = qMax<qint64>(Expected, 0);
    });
    if (!Deadline.isForever())
        QTimer::singleShot(Deadline.remainingTime(), Reply.get(), &QNetworkReply::abort);
    if (!Reply->isFinished())
        Loop.exec();
    if (!Reply->isFinished())
        Reply->abort();
    TakeAnswer(*Reply);
    FReason = Reply->attribute(QNetworkRequest::HttpReasonPhraseAttribute).toString();
    FError = Reply->error();
    FErrorText = Reply->errorString();
    if (FError == QNetworkReply::NoError && IsCut(*Reply))
        FError = QNetworkReply::RemoteHostClosedError;
}

// Now and then the toolkit takes a connection that broke off for the end of the answer. An unpacked answer
// has another length than the one announced, and its packing notices a missing end.
bool THTTPTransfer::IsCut(const QNetworkReply& Reply) const
{
    const QVariant Announced = Reply.header(QNetworkRequest::ContentLengthHeader);
    const bool Unpacked = Reply.attribute(QNetworkRequest::OriginalContentLengthAttribute).isValid();
    return FVerb != "HEAD" && IsSuccess(FStatus) && Announced.isValid() && !Unpacked &&
           FReceived < Announced.toLongLong();
}

void THTTPTransfer::TakeAnswer(QNetworkReply& Reply)
{
    FStatus = Reply.attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
    if (!IsSuccess(FStatus) || !Reply.isOpen())
        return;
    const QByteArray Bytes = Reply.readAll();
    FReceived += Bytes.size();
    if (IsTooLong())
        return Reply.abort();
    FAnswer.write(Bytes);
}

void THTTPTransfer::CheckSucceeded() const
{
    if (FStatus != 0 && !IsSuccess(FStatus))
        throw EHTTPStatus(FStatus, FReason);
    if (IsTooLong())
        throw EError("Отговорът на сървъра " + ServerOf(FRequest.url()) + " е прекалено голям.");
    if (FError == QNetworkReply::NoError)
        return;
    const QString Message =
        Sentence(FError).replace("%1", ServerOf(FRequest.url())).replace("%2", FErrorText);
    if (FError == QNetworkReply::ProtocolUnknownError || FError == QNetworkReply::ConnectionRefusedError ||
        FError == QNetworkReply::HostNotFoundError || FError == QNetworkReply::SslHandshakeFailedError)
        throw EHTTPNotSent(Message);
    throw EError(Message);
}
