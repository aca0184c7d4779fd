#pragma once

#include "Tests/Peers/http/HttpServer.h"

#include <QSet>

// Checks user tokens as the gateway and the partners' services do: it computes the digest of the token anew
// from the password that it knows. It refuses a token that is wrong or old, or that was used before.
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
