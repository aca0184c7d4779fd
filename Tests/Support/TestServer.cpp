#include "Tests/Support/TestServer.h"

#include "Platform/values/Errors.h"
#include "Tests/Folders.h"

#include <QTcpServer>
#include <QTcpSocket>
#include <QTest>

#include <csignal>

bool TTestServer::IsAvailable()
{
    return QFile::exists(qEnvironmentVariable("TAVORIN_SERVER") + "/usr/sbin/firebird");
}

TTestServer::TTestServer(const QString& Database)
{
    QTcpServer Free;
    Free.listen(QHostAddress::LocalHost);
    FPort = Free.serverPort();
    Free.close();
    Check(QFile::copy(Database, FFolder.filePath("TAVORIN.GDB")), "The pharmacy can't be copied");
    FProcess.setProcessChannelMode(QProcess::ForwardedChannels);
    Start();
}

void TTestServer::Start()
{
    FProcess.start(SourcePath("Tests/Peers/firebird-server"), {FFolder.path(), QString::number(FPort)});
    const auto Listens = [this] {
        QTcpSocket Socket;
        Socket.connectToHost(QHostAddress::LocalHost, FPort);
        return Socket.waitForConnected(50);
    };
    Check(QTest::qWaitFor(Listens, 60000), "The database server doesn't start");
}

QString TTestServer::PathThrough(quint16 Port) const
{
    return QString("127.0.0.1/%1:%2").arg(Port).arg(FFolder.filePath("TAVORIN.GDB"));
}

void TTestServer::Kill()
{
    FProcess.kill();
    FProcess.waitForFinished();
}

void TTestServer::Freeze()
{
    kill(static_cast<pid_t>(FProcess.processId()), SIGSTOP);
}
