#pragma once

#include <QByteArray>
#include <QString>
#include <QTcpSocket>
#include <QThread>

#include <atomic>
#include <functional>
#include <memory>

struct THTTPRequest {
    QByteArray Verb;
    QByteArray Path;
    QByteArray Head; // the header lines as they came
    QByteArray Body;

    QByteArray Header(const QByteArray& Name) const; // ignores the case of the name; empty when it's missing
};

// A web server on this computer, in a thread of its own. The handler gets each request and writes to the
// socket: a whole reply, half of it, or nothing. The connection is closed when the handler returns.
class THTTPServer {
public:
    using THandler = std::function<void(const THTTPRequest&, QTcpSocket&)>;

    explicit THTTPServer(THandler Handler, int Port = 0); // 0: any free port
    ~THTTPServer();

    int Port() const { return FPort; } // 0 when the wanted port is taken
    QString Address() const { return QString("http://127.0.0.1:%1").arg(FPort); }

    static QByteArray Reply(const QByteArray& Body, const QByteArray& Status = "200 OK",
                            const QByteArray& Headers = {});

private:
    void Serve(QTcpSocket& Socket) const;

    THandler FHandler;
    int FPort = 0;
    std::atomic<bool> FStopped = false;
    std::unique_ptr<QThread> FThread;
};
