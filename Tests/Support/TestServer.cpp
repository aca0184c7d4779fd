#include "Tests/Support/TestServer.h"

#include "Platform/values/Errors.h"
#include "Tests/Folders.h"

#include <QRandomGenerator>
#include <QTcpServer>
#include <QTcpSocket>
#include <QTest>

#ifdef Q_OS_LINUX // there is no server for other systems
#include <csignal>
#include <sys/prctl.h>
#endif

bool TTestServer::IsAvailable()
{
    return QFile::exists(qEnvironmentVariable("TAVORIN_SERVER") + "/usr/sbin/firebird");
}

TTestServer::TTestServer(const QString& Database)
{
    // A port outside the range for outgoing connections, since
    // one of these could take it before the server listens.
    QTcpServer Free;
    do
        FPort = static_cast<quint16>(QRandomGenerator::global()->bounded(10'000, 32'000));
    while (!Free.listen(QHostAddress::LocalHost, FPort));
    Free.close();
    Check(QFile::copy(Database, File()), "The pharmacy can't be copied");
    FProcess.setProcessChannelMode(QProcess::ForwardedChannels);
#ifdef Q_OS_LINUX
    FProcess.setChildProcessModifier([] { prctl(PR_SET_PDEATHSIG, SIGKILL); }); // however its owner ends
#endif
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
    return QString("127.0.0.1/%1:%2").arg(Port).arg(File());
}

void TTestServer::Kill()
{
    FProcess.kill();
    FProcess.waitForFinished();
}

void TTestServer::Freeze()
{
#ifdef Q_OS_LINUX
    kill(static_cast<pid_t>(FProcess.processId()), SIGSTOP);
#endif
}
