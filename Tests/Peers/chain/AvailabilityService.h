#pragma once

#include "Tests/Peers/http/HttpServer.h"

#include <QMap>

// The chain's second service, which tells what every pharmacy has in stock. It first agrees with a caller on
// a key, and answers only if that key decrypts his name. It recognises him by a cookie.
class TAvailabilityService {
public:
    QByteArray Answer(const THTTPRequest& Request, const QMap<int, int>& Stock);

    QByteArray User = "store", Password = "st0re";
    QByteArray Modulus = "9223372036854775783"; // offered for the agreement on a key
    int Questions = 0;                          // how many questions about quantities came

private:
    QByteArray CheckQuantities(const THTTPRequest& Request, const QByteArray& Key,
                               const QMap<int, int>& Stock);

    QMap<QByteArray, QByteArray> FKeys; // by the session's cookie
};
