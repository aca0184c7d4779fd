#pragma once

#include <QByteArray>
#include <QDateTime>
#include <QString>

class THTTPClient;

// How a client names itself to the gateway, to the chain's service and to the
// partners' programmes: user, nonce, time and API code stand in a header, and
// with them a digest that only one who knows the password can make.
struct TUserToken {
    QString UserName;
    QString Password;
    QString APICode;
    QDateTime (*Clock)() = &QDateTime::currentDateTime; // the service compares this time with its own

    // A token is good for one request: the nonce and the time are new each time.
    void AddTo(THTTPClient& Client) const;
};

QByteArray MakeWSSENonce();
QByteArray MakeWSSECreated(const QDateTime& Now);
QByteArray MakeWSSEPasswordDigest(const QString& Password, const QString& APICode, const QByteArray& Nonce,
                                  const QByteArray& Created);
