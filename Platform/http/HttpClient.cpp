#include "Platform/http/HttpClient.h"

#include "Platform/files/Files.h"
#include "Platform/forms/Background.h"
#include "Platform/http/HttpTransfer.h"

#include <QBuffer>
#include <QCoreApplication>
#include <QFileInfo>
#include <QMutex>
#include <QNetworkCookie>
#include <QNetworkCookieJar>
#include <QScopeGuard>
#include <QThread>
#include <QUrl>
#include <QUuid>

namespace {

// Serves requests of several threads.
class TSharedCookies : public QNetworkCookieJar {
public:
    QList<QNetworkCookie> cookiesForUrl(const QUrl& Address) const override
    {
        const QMutexLocker Locked(&FMutex);
        return QNetworkCookieJar::cookiesForUrl(Address);
    }

    bool setCookiesFromUrl(const QList<QNetworkCookie>& Cookies, const QUrl& Address) override
    {
        const QMutexLocker Locked(&FMutex);
        return QNetworkCookieJar::setCookiesFromUrl(Cookies, Address);
    }

private:
    mutable QMutex FMutex;
};

const char* MeaningOf(int Status)
{
    switch (Status) {
    case 401:
    case 403:
        return "Сървърът не приема потребителя или паролата. Проверете ги в настройките.";
    case 404:
    case 405:
    case 410:
        return "На този адрес сървърът няма такава услуга. Проверете адреса в настройките.";
    default:
        return Status >= 500  ? "Сървърът е временно неизправен или зает. Опитайте отново след малко."
               : Status < 400 ? "Сървърът препраща към друг адрес. Проверете адреса в настройките."
                              : "Сървърът отказва заявката. Ако се повтори, съобщете го на поддръжката.";
    }
}

} // namespace

EHTTPStatus::EHTTPStatus(int Status, const QString& Reason)
    : EError(QString("HTTP/1.1 %1 %2").arg(Status).arg(Reason).trimmed() + "\r\n" + MeaningOf(Status)),
      Status(Status)
{}

void THTTPClient::AddHeader(const QByteArray& Name, const QByteArray& Value)
{
    FHeaders.append({Name, Value});
}

void THTTPClient::SetLogin(const QString& User, const QString& Password, bool AtOnce)
{
    FLogin = "Basic " + (User + ":" + Password).toUtf8().toBase64();
    if (AtOnce)
        AddHeader("Authorization", FLogin);
}

void THTTPClient::KeepCookies()
{
    FCookies = std::make_shared<TSharedCookies>();
}

QByteArray THTTPClient::Get(const QString& Address) const
{
    return Send("GET", Address);
}

QByteArray THTTPClient::Post(const QString& Address, const QByteArray& Body,
                             const QByteArray& ContentType) const
{
    return Send("POST", Address, {Body, ContentType});
}

QByteArray THTTPClient::Put(const QString& Address, const QByteArray& Body,
                            const QByteArray& ContentType) const
{
    return Send("PUT", Address, {Body, ContentType});
}

QByteArray THTTPClient::PostForm(const QString& Address,
                                 const QList<std::pair<QString, QString>>& Fields) const
{
    QByteArrayList Pairs;
    for (const auto& [Name, Value] : Fields)
        Pairs += QUrl::toPercentEncoding(Name) + "=" + QUrl::toPercentEncoding(Value);
    return Send("POST", Address, {Pairs.join('&'), "application/x-www-form-urlencoded"});
}

QByteArray THTTPClient::PostFile(const QString& Address, const QByteArray& Field, const QString& FileName,
                                 const QByteArray& PartType) const
{
    const QByteArray Boundary = QUuid::createUuid().toByteArray(QUuid::Id128);
    const QByteArray Name = QFileInfo(FileName).fileName().replace('"', "%22").toUtf8();
    const QByteArray Body = "--" + Boundary + "\r\nContent-Disposition: form-data; name=\"" + Field +
                            "\"; filename=\"" + Name + "\"\r\nContent-Type: " + PartType + "\r\n\r\n" +
                            ReadFile(FileName) + "\r\n--" + Boundary + "--\r\n";
    return Send("POST", Address, {Body, "multipart/form-data; boundary=" + Boundary});
}

void THTTPClient::GetToFile(const QString& Address, const QString& FileName) const
{
    WriteFile(FileName, [&](QIODevice& File) { Send("GET", Address, {}, File); });
}

void THTTPClient::PostToFile(const QString& Address, const QByteArray& Body, const QByteArray& ContentType,
                             const QString& FileName) const
{
    WriteFile(FileName, [&](QIODevice& File) { Send("POST", Address, {Body, ContentType}, File); });
}

QByteArray THTTPClient::Send(const QByteArray& Verb, const QString& Address, const TBody& Body) const
{
    QBuffer Answer;
    Answer.open(QIODevice::WriteOnly);
    Send(Verb, Address, Body, Answer);
    return Answer.data();
}

void THTTPClient::Send(const QByteArray& Verb, const QString& Address, const TBody& Body,
                       QIODevice& Answer) const
{
    constexpr int Unauthorized = 401, MostLogins = 3;
    const QDeadlineTimer Deadline = TotalTimeout > 0 ? QDeadlineTimer(TotalTimeout) : QDeadlineTimer::Forever;
    QNetworkRequest Request = NewRequest(Address, Body.Type);
    for (int Logins = 0;; ++Logins) {
        THTTPTransfer Transfer(Request, Verb, Body.Bytes, Answer);
        Transfer.Deadline = Deadline;
        Transfer.MostBytes = MostBytes;
        Transfer.Cookies = FCookies.get();
        WaitFor(Transfer);
        if (Transfer.Status() != Unauthorized || FLogin.isEmpty() || Logins == MostLogins)
            return Transfer.CheckSucceeded();
        Request.setRawHeader("Authorization", FLogin);
    }
}

QNetworkRequest THTTPClient::NewRequest(const QString& Address, const QByteArray& ContentType) const
{
    QNetworkRequest Request{QUrl(Address)};
    Request.setTransferTimeout(ReadTimeout);
    Request.setAttribute(QNetworkRequest::Http2AllowedAttribute, false);
    Request.setAttribute(QNetworkRequest::CacheLoadControlAttribute, QNetworkRequest::AlwaysNetwork);
    Request.setAttribute(QNetworkRequest::RedirectPolicyAttribute,
                         FollowRedirects ? QNetworkRequest::NoLessSafeRedirectPolicy
                                         : QNetworkRequest::ManualRedirectPolicy);
    Request.setRawHeader("Accept-Encoding", "identity");
    if (!ContentType.isEmpty())
        Request.setRawHeader("Content-Type", ContentType);
    for (const auto& [Name, Value] : FHeaders)
        Request.setRawHeader(Name, Value);
    return Request;
}

void THTTPClient::WaitFor(THTTPTransfer& Transfer) const
{
    const std::unique_ptr<QThread> Thread(QThread::create([&] { Transfer.Run(); }));
    const auto End = qScopeGuard([&] {
        Thread->quit();
        Thread->wait();
    });
    Thread->start();
    for (bool Ended = false; !Ended;) {
        Ended = Thread->wait(QDeadlineTimer(20));
        if (WhileWaiting == TWhileWaiting::Repaint)
            QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
        else if (WhileWaiting == TWhileWaiting::Live)
            QCoreApplication::processEvents();
        StopIfNobodyWaits();
        if (OnProgress)
            OnProgress(Transfer.Done, Transfer.Total);
    }
}
