#include "Tests/Peers/updates/UpdateServer.h"

#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"

#include <QCryptographicHash>
#include <QDirIterator>
#include <QtEndian>
#include <QUrl>

namespace {

const QString DigestEnding = ".sha256";

QByteArray Number(qsizetype Value)
{
    const qint32 Bytes = qToLittleEndian(qint32(Value));
    return {reinterpret_cast<const char*>(&Bytes), sizeof(Bytes)};
}

} // namespace

TUpdateServer::TUpdateServer(int Port)
    : FServer([this](const THTTPRequest& Request, QTcpSocket& Socket) { Answer(Request, Socket); }, Port)
{}

void TUpdateServer::Put(const QString& Path, const QByteArray& Content)
{
    const QMutexLocker Locked(&FMutex);
    FFiles[Path] = Content;
}

void TUpdateServer::PutFolder(const QString& Folder)
{
    const QDir Root(QDir(Folder).absolutePath());
    for (QDirIterator Files(Root.path(), QDir::Files, QDirIterator::Subdirectories); Files.hasNext();) {
        const QString File = Files.next();
        Put("/" + Root.relativeFilePath(File), ReadFile(File));
    }
}

QStringList TUpdateServer::TakeAsked()
{
    const QMutexLocker Locked(&FMutex);
    return std::exchange(FAsked, {});
}

QByteArray TUpdateServer::Pack(const QList<std::pair<QString, QByteArray>>& Files)
{
    QByteArray Result = Number(Files.size());
    for (const auto& [Name, Content] : Files) {
        constexpr int OwnLength = 4; // Qt's own length, which the packing of the program leaves out
        Result += Number(Name.size()) + ToWin1251(Name) + Number(Content.size()) +
                  qCompress(Content).mid(OwnLength);
    }
    return Result;
}

void TUpdateServer::Answer(const THTTPRequest& Request, QTcpSocket& Socket)
{
    const QString Path = QUrl::fromPercentEncoding(Request.Path.split('?').first());
    // Lets people who try the program by hand choose a fault: GET /fault/silent
    if (const auto Asked = FaultNames.indexOf(Path.mid(7)); Path.startsWith("/fault/") && Asked >= 0) {
        Fault = EFault(Asked);
        Socket.write(THTTPServer::Reply("OK\n"));
        return;
    }
    QMutexLocker Locked(&FMutex);
    if (Path.endsWith(DigestEnding)) {
        const QByteArray Content = FFiles.value(Path.chopped(DigestEnding.size()));
        Socket.write(
            THTTPServer::Reply(QCryptographicHash::hash(Content, QCryptographicHash::Sha256).toHex()));
        return;
    }
    FAsked << Path;
    const bool IsThere = FFiles.contains(Path) && Fault != EFault::Missing;
    QByteArray Content = FFiles.value(Path);
    Locked.unlock();
    while (Fault == EFault::Silent && Socket.state() == QAbstractSocket::ConnectedState)
        Socket.waitForReadyRead(20);
    if (Fault == EFault::ChangedByte && !Content.isEmpty())
        Content.back() ^= 1;
    const QByteArray Whole = IsThere ? THTTPServer::Reply(Content) : THTTPServer::Reply({}, "404 Not Found");
    Socket.write(Fault == EFault::Cut ? Whole.chopped(Content.size() / 2 + 1) : Whole);
}
