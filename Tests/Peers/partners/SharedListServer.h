#pragma once

#include "Tests/Peers/http/UserTokenGuard.h"

#include <QMap>
#include <QMutex>
#include <QStringList>

#include <atomic>
#include <vector>

// The service that keeps the product list of pharmacies and suppliers. Each of its lists has a version: who
// knows the present one gets nothing new. What pharmacies send is taken apart, and refused where it is no
// document. User "apteka" with the password "parola".
class TSharedListServer {
public:
    explicit TSharedListServer(int Port = 0); // 0: any free one
    ~TSharedListServer() { IsSilent = false; }

    QString Address() const { return FServer.Address() + "/upl"; }
    int Port() const { return FServer.Port(); }

    std::atomic<bool> IsSilent = false; // takes the request and never answers
    std::atomic<bool> CutsLists = false;
    std::atomic<int> Unavailable = 0; // how many of the next requests it refuses

    // Work while the server answers nobody; answers what was done with it.
    template <typename TWork>
    auto Look(TWork Work)
    {
        const QMutexLocker Locked(&FMutex);
        return Work(*this);
    }

    struct TList {
        QString Name;
        int Version = 1;
        QString Entries; // as they stand in the answer
    };
    QMap<QString, TList> Lists;          // by the last part of their addresses
    QStringList Asked;                   // the paths, in their order
    QMap<QString, QStringList> Received; // the entries of each kind: "product 7 Аналгин", and so on
    int LastRequest = 40;
    QString Refusal; // of products that are asked for

private:
    void Answer(const THTTPRequest& Request, QTcpSocket& Socket);
    QByteArray Serve(const THTTPRequest& Request);
    QString ListNews(const QString& Operation, const QString& Known) const;
    QString TakeDocument(const QString& Operation, const QByteArray& Body);

    TUserTokenGuard FGuard{"apteka", "parola"};
    QMutex FMutex;
    THTTPServer FServer; // the last to come and the first to go
};
