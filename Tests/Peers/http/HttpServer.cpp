#include "Tests/Peers/http/HttpServer.h"

#include <QSemaphore>
#include <QTcpServer>

namespace {

constexpr int Patience = 5000;

bool ReadMore(QTcpSocket& Socket, QByteArray& Text)
{
    if (!Socket.waitForReadyRead(Patience))
        return false;
    Text += Socket.readAll();
    return true;
}

} // namespace

QByteArray THTTPRequest::Header(const QByteArray& Name) const
{
    for (const QByteArray& Line : Head.split('\n'))
        if (Line.left(Name.size() + 1).toLower() == Name.toLower() + ':')
            return Line.mid(Name.size() + 1).trimmed();
    return {};
}

THTTPServer::THTTPServer(THandler Handler, int Port) : FHandler(std::move(Handler))
{
    QSemaphore Listening;
    FThread.reset(QThread::create([&] {
        QTcpServer Server;
        Server.listen(QHostAddress::LocalHost, Port);
        FPort = Server.serverPort();
        Listening.release();
        while (!FStopped)
            if (Server.hasPendingConnections() || Server.waitForNewConnection(20)) // two may come at once
                Serve(*std::unique_ptr<QTcpSocket>(Server.nextPendingConnection()));
    }));
    FThread->start();
    Listening.acquire();
}

THTTPServer::~THTTPServer()
{
    FStopped = true;
    FThread->wait();
}

void THTTPServer::Serve(QTcpSocket& Socket) const
{
    QByteArray Text;
    while (!Text.contains("\r\n\r\n"))
        if (!ReadMore(Socket, Text))
            return;
    const qsizetype HeadEnd = Text.indexOf("\r\n\r\n");
    const qsizetype FirstLineEnd = Text.indexOf("\r\n");
    const QByteArrayList FirstLine = Text.left(FirstLineEnd).split(' ');
    THTTPRequest Request{FirstLine.value(0), FirstLine.value(1),
                         Text.mid(FirstLineEnd + 2, HeadEnd - FirstLineEnd), Text.mid(HeadEnd + 4)};
    const int Length = Request.Header("Content-Length").toInt();
    while (Request.Body.size() < Length)
        if (!ReadMore(Socket, Request.Body))
            return;
    FHandler(Request, Socket);
    Socket.disconnectFromHost();
    if (Socket.state() != QAbstractSocket::UnconnectedState)
        Socket.waitForDisconnected(Patience);
}

QByteArray THTTPServer::Reply(const QByteArray& Body, const QByteArray& Status, const QByteArray& Headers)
{
    return "HTTP/1.1 " + Status + "\r\nContent-Length: " + QByteArray::number(Body.size()) + "\r\n" +
           Headers + "Connection: close\r\n\r\n" + Body;
}
