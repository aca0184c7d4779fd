#include "Src/WS/gateway/ServiceManager.h"
#include "Platform/files/Files.h"
#include "Tests/Peers/gateway/GatewayFixture.h"
#include "Tests/Support/OpenPharmacy.h"

#include <QCryptographicHash>
#include <QProcess>
#include <QTemporaryDir>

// The gateway and its updater are services of a simulated systemd. The maker's server offers version 2.10 in
// a real archive.
class GatewayService : public TOpenPharmacyTest {
protected:
    GatewayService()
    {
        Put("systemctl", R"sh(#!/bin/sh
cd "$(dirname "$0")"
case "$*" in
*LoadState*) echo loaded ;;
*ActiveState*) [ -f running ] && echo active ;;
*ExecStart*) echo "{ path=$PWD/service ; argv[]=service }" ;;
start*) touch running; printf 'start ' >>log ;;
stop*) rm running; printf 'stop ' >>log ;;
esac)sh");
        QFile::setPermissions(Folder.filePath("systemctl"), QFile::ReadOwner | QFile::ExeOwner);
        qputenv("PATH", Folder.path().toLocal8Bit() + ':' + Path);
        Put("service.ini", "[Main]\nUpdateServerURL=" + Maker.Address().toLatin1() + "\n");
        Put("ver.ini", "2.10\n");
        QProcess::execute("7zz", {"a", "-bso0", "-bsp0", "-pQWENT804mk217#", Folder.filePath("offered.7z"),
                                  Folder.filePath("ver.ini")});
        Put("ver.ini", "2.9.9.9\n");
    }
    ~GatewayService() override { qputenv("PATH", Path); }

    void Put(const QString& Name, const QByteArray& Bytes) const
    {
        WriteFile(Folder.filePath(Name), [&](QIODevice& File) { File.write(Bytes); });
    }
    QByteArray Get(const QString& Name) const { return ReadFile(Folder.filePath(Name)); }

    QByteArray Do(TTVNConnectServiceManager::EAction Action)
    {
        Put("log", {});
        TTVNConnectServiceManager Manager(Action);
        Manager.start();
        Manager.wait();
        return Get("log");
    }

    const TTestGateway Hurried;
    const QTemporaryDir Folder;
    const QByteArray Path = qgetenv("PATH");
    const THTTPServer Maker{[this](const THTTPRequest& Request, QTcpSocket& Socket) {
        Socket.write(THTTPServer::Reply(Get(Request.Path.endsWith(".txt") ? "offers" : "offered.7z")));
    }};
};

TEST_F(GatewayService, IsStartedOnceAndRestarted)
{
    EXPECT_EQ(Do(TTVNConnectServiceManager::Start), "start ");
    EXPECT_EQ(Do(TTVNConnectServiceManager::Start), "");
    EXPECT_EQ(Do(TTVNConnectServiceManager::Restart), "stop start ");
}

TEST_F(GatewayService, TakesOnlyANewerArchiveThatTheListVouchesFor)
{
    Put("running", {});
    const QByteArray Digest = QCryptographicHash::hash(Get("offered.7z"), QCryptographicHash::Sha256).toHex();
    const std::pair<QByteArray, QByteArray> Cases[] = {
        {"TVNConnect;new.7z;2.10.0.0", "2.9.9.9\n"},
        {"TVNConnect;new.7z;2.10.0.0;00" + Digest.mid(2) + "00", "2.9.9.9\n"},
        {"TVNConnect;../new.7z;2.10.0.0;" + Digest, "2.9.9.9\n"},
        {"TVNConnect;new.7z;2.9.9.9;" + Digest, "2.9.9.9\n"},
        {"TVNConnect;new.7z;2.x;" + Digest, "2.9.9.9\n"},
        {"Other;other.7z;1\r\n tvnconnect ;\"new.7z\";2.10.0.0;" + Digest + "\r\n", "2.10\n"}};
    for (const auto& [Offers, Installed] : Cases) {
        Put("offers", Offers);
        EXPECT_EQ(Do(TTVNConnectServiceManager::Update), "stop start ");
        EXPECT_EQ(Get("ver.ini"), Installed) << Offers.data();
    }
}
