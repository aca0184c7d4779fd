#pragma once

#include "Tests/Peers/http/HttpServer.h"

#include <QSet>

// What the gateway and the partners' services do with a user token: take it apart, make the digest again from
// the password they know, and let nobody in with a wrong one, with an old one or with one that has served
// already.
class TUserTokenGuard {
public:
    TUserTokenGuard(const QByteArray& UserName, const QByteArray& Password)
        : FUserName(UserName), FPassword(Password)
    {}

    bool Accepts(const THTTPRequest& Request);

private:
    QByteArray FUserName;
    QByteArray FPassword; // in Windows-1251
    QSet<QByteArray> FUsedNonces;
};
