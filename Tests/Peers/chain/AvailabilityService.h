#pragma once

#include "Tests/Peers/http/HttpServer.h"

#include <QMap>

// The chain's second service, which tells what every pharmacy has. A caller first agrees with it on a key; it
// knows him again by his cookie, reads his name with that key, and answers nobody else.
class TAvailabilityService {
public:
    QByteArray Answer(const THTTPRequest& Request, const QMap<int, int>& Stock);

    QByteArray User = "store", Password = "st0re";
    QByteArray Modulus = "9223372036854775783"; // that it offers
    int Questions = 0;                          // about quantities

private:
    QByteArray CheckQuantities(const THTTPRequest& Request, const QByteArray& Key,
                               const QMap<int, int>& Stock);

    QMap<QByteArray, QByteArray> FKeys; // by session
};
