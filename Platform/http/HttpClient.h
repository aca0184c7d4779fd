#pragma once

#include "Platform/values/Errors.h"

#include <QByteArray>
#include <QList>
#include <QString>

#include <functional>
#include <memory>
#include <utility>

class QIODevice;
class QNetworkCookieJar;
class QNetworkRequest;
class THTTPTransfer;

// The server answered without success. The message begins with the status line, "HTTP/1.1 404 Not Found",
// and goes on with what that means to the user.
class EHTTPStatus : public EError {
public:
    EHTTPStatus(int Status, const QString& Reason);

    bool MayBeDone() const override { return Status < 300 || Status >= 500; } // others are refusals

    const int Status;
};

// No connection came about: the server has got nothing of the request.
class EHTTPNotSent : public ENotDone {
public:
    using ENotDone::ENotDone;
};

// What happens to the windows while a request waits for its answer.
enum class TWhileWaiting {
    Block,   // nothing else of the program runs in this thread
    Repaint, // windows are drawn and timers run, keys and clicks wait
    Live,    // all goes on: the caller sees to it that nobody starts the same thing twice
};

// Asks a web server and waits for the answer, in any thread. Each request goes out once, on a connection of
// its own and past any cache; a client may make several with the same settings.
//
//     THTTPClient Client;
//     Client.ReadTimeout = 10000;
//     Client.AddHeader("Accept", "application/xml");
//     const QByteArray Reply = Client.Post(Address, Order.ToBytes(), "application/xml");
//
// Whatever isn't a complete answer with a status of success raises: EHTTPStatus for another status,
// EHTTPNotSent when the server can't be reached, EError when it breaks off or keeps silent for too long.
class THTTPClient {
public:
    int ReadTimeout =
        60000;            // ms of silence before the request is given up; 0 waits while the connection lives
    int TotalTimeout = 0; // ms from the first byte to the last of the answer; 0 as long as bytes come
    qint64 MostBytes = 0; // a longer answer is refused; 0 takes any
    bool FollowRedirects = false;
    TWhileWaiting WhileWaiting = TWhileWaiting::Block;

    // Bytes received and expected (0 when the server doesn't tell), in the caller's thread, several times a
    // second and at the end. An exception from it ends the transfer and goes on to the caller.
    std::function<void(qint64 Done, qint64 Total)> OnProgress;

    // Every request sends the header exactly as it is written here. The same name again replaces the value.
    void AddHeader(const QByteArray& Name, const QByteArray& Value);

    // Basic login, with the first request or only when the server asks for it. It may ask three times.
    void SetLogin(const QString& User, const QString& Password, bool AtOnce);

    // From now on a server gets back the cookies that it has set. Copies of this client share them.
    void KeepCookies();

    QByteArray Get(const QString& Address) const;
    QByteArray Post(const QString& Address, const QByteArray& Body, const QByteArray& ContentType) const;
    QByteArray Put(const QString& Address, const QByteArray& Body, const QByteArray& ContentType) const;
    QByteArray PostForm(const QString& Address, const QList<std::pair<QString, QString>>& Fields) const;

    // A form with one file in it, under its bare name.
    QByteArray PostFile(const QString& Address, const QByteArray& Field, const QString& FileName,
                        const QByteArray& PartType) const;

    // The answer becomes a file, in place of an old one, once it is complete.
    void GetToFile(const QString& Address, const QString& FileName) const;
    void PostToFile(const QString& Address, const QByteArray& Body, const QByteArray& ContentType,
                    const QString& FileName) const;

private:
    struct TBody {
        QByteArray Bytes;
        QByteArray Type;
    };

    QByteArray Send(const QByteArray& Verb, const QString& Address, const TBody& Body = {}) const;
    void Send(const QByteArray& Verb, const QString& Address, const TBody& Body, QIODevice& Answer) const;
    QNetworkRequest NewRequest(const QString& Address, const QByteArray& ContentType) const;
    void WaitFor(THTTPTransfer& Transfer) const;

    QList<std::pair<QByteArray, QByteArray>> FHeaders;
    QByteArray FLogin; // as the Authorization header has it
    std::shared_ptr<QNetworkCookieJar> FCookies;
};
