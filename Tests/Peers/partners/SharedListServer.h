#pragma once

#include "Tests/Peers/http/UserTokenGuard.h"

#include <QMap>
#include <QMutex>
#include <QStringList>

#include <atomic>
#include <vector>

// The service that keeps the product list of pharmacies and suppliers. Each of its lists has a version; a
// pharmacy that has the present one gets nothing new. What pharmacies send is checked and kept, or refused
// when it is no document. User "apteka", password "parola".
class TSharedListServer {
public:
    explicit TSharedListServer(int Port = 0); // 0: any free port
    ~TSharedListServer() { IsSilent = false; }

    QString Address() const { return FServer.Address() + "/upl"; }
    int Port() const { return FServer.Port(); }

    std::atomic<bool> IsSilent = false; // takes the request and never answers
    std::atomic<bool> CutsLists = false;
    std::atomic<int> Unavailable = 0; // how many of the next requests are refused

    // Runs Work while the server answers nobody, and returns its result.
    template <typename TWork>
    auto Look(TWork Work)
    {
        const QMutexLocker Locked(&FMutex);
        return Work(*this);
    }

    struct TList {
        QString Name;
        int Version = 1;
        QString Entries; // as the answer has them
    };
    QMap<QString, TList> Lists;          // by the last part of their addresses
    QStringList Asked;                   // the paths of all requests, in their order
    QMap<QString, QStringList> Received; // the entries by kind, such as "product 7 Аналгин"
    int LastRequest = 40;
    QString Refusal; // the answer to pharmacies that ask for new products; empty: accepted

private:
    void Answer(const THTTPRequest& Request, QTcpSocket& Socket);
    QByteArray Serve(const THTTPRequest& Request);
    QString ListNews(const QString& Operation, const QString& Known) const;
    QString TakeDocument(const QString& Operation, const QByteArray& Body);

    TUserTokenGuard FGuard{"apteka", "parola"};
    QMutex FMutex;
    THTTPServer FServer; // declared last, since its thread uses the others
};
