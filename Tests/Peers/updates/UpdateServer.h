#pragma once

#include "Tests/Peers/http/HttpServer.h"

#include <QMap>
#include <QMutex>
#include <QStringList>

// The server of the program's maker: files by their paths, whatever stands behind a '?'. Beside each lies its
// digest, under the same path with ".sha256". It can be told to fail.
//
//     TUpdateServer Server;
//     GetChainHttpFolderURL.Write(Server.Address());
//     Server.Put("/nzok_updates/ANZOKUPDATES.ZIP", TUpdateServer::Pack({{"ANZOKUPDATES1.XML", List}}));
class TUpdateServer {
public:
    enum class EFault {
        None,
        Missing,     // has nothing of what is asked for
        Silent,      // takes the request and never answers
        Cut,         // hangs up in the middle of a file
        ChangedByte, // sends another file than its digest vouches for
    };
    static inline const QStringList FaultNames{"none", "missing", "silent", "cut", "changed"};

    explicit TUpdateServer(int Port = 0); // 0: any free one
    ~TUpdateServer() { Fault = EFault::Missing; }

    QString Address() const { return FServer.Address(); }
    int Port() const { return FServer.Port(); }

    std::atomic<EFault> Fault = EFault::None; // of the files; digests always arrive

    void Put(const QString& Path, const QByteArray& Content); // in place of an older one
    void PutFolder(const QString& Folder);                    // all that lies in it
    QStringList TakeAsked(); // the paths since the last call, without digests

    // A package of several files as the program unpacks it, with any names: "../x", too.
    static QByteArray Pack(const QList<std::pair<QString, QByteArray>>& Files);

private:
    void Answer(const THTTPRequest& Request, QTcpSocket& Socket);

    QMutex FMutex;
    QMap<QString, QByteArray> FFiles;
    QStringList FAsked;
    THTTPServer FServer; // the last to come and the first to go
};
