#pragma once

#include "Tests/Peers/http/HttpServer.h"

#include <QMap>
#include <QMutex>
#include <QStringList>

// The server of the program's maker. It serves files by their paths; what follows a '?' doesn't matter.
// Beside each file it has the digest, under the same path with ".sha256". It can be told to fail.
//
//     TUpdateServer Server;
//     GetChainHttpFolderURL.Write(Server.Address());
//     Server.Put("/nzok_updates/ANZOKUPDATES.ZIP", TUpdateServer::Pack({{"ANZOKUPDATES1.XML", List}}));
class TUpdateServer {
public:
    enum class EFault {
        None,
        Missing,     // has none of the files
        Silent,      // takes the request and never answers
        Cut,         // hangs up in the middle of a file
        ChangedByte, // sends another file than the digest is for
    };
    static inline const QStringList FaultNames{"none", "missing", "silent", "cut", "changed"};

    explicit TUpdateServer(int Port = 0); // 0: any free port
    ~TUpdateServer() { Fault = EFault::Missing; }

    QString Address() const { return FServer.Address(); }
    int Port() const { return FServer.Port(); }

    std::atomic<EFault> Fault = EFault::None; // only for files; digests always arrive

    void Put(const QString& Path, const QByteArray& Content); // replaces an older file
    void PutFolder(const QString& Folder);                    // adds all files of a folder
    QStringList TakeAsked(); // the paths that were asked for since the last call, without digests

    // Packs several files into a package that the program can unpack. Any names are possible, even "../x".
    static QByteArray Pack(const QList<std::pair<QString, QByteArray>>& Files);

private:
    void Answer(const THTTPRequest& Request, QTcpSocket& Socket);

    QMutex FMutex;
    QMap<QString, QByteArray> FFiles;
    QStringList FAsked;
    THTTPServer FServer; // declared last, since its thread uses the others
};
