#include "Platform/db/Database.h"
#include "Platform/db/DatabaseError.h"
#include "Platform/db/DatabaseEvents.h"
#include "Platform/db/Routines.h"
#include "Tests/Folders.h"

#include <QFile>
#include <QProcess>
#include <QSignalSpy>
#include <QTcpServer>
#include <QTcpSocket>
#include <QTemporaryDir>
#include <QTest>

#include <gtest/gtest.h>

namespace {

// The same over the network, as in every pharmacy with more than one workstation.
class DatabaseServer : public testing::Test {
protected:
    void SetUp() override
    {
        if (!QFile::exists(qEnvironmentVariable("TAVORIN_SERVER") + "/usr/sbin/firebird"))
            GTEST_SKIP() << "There is no database server here; ./test brings one.";
        QTcpServer Free;
        Free.listen(QHostAddress::LocalHost);
        const QString Port = QString::number(Free.serverPort());
        Free.close();
        Process.setProcessChannelMode(QProcess::ForwardedChannels);
        Process.start(SourcePath("Tests/Peers/firebird-server"), {Folder.path(), Port});
        ASSERT_TRUE(QTest::qWaitFor(
            [&] {
                QTcpSocket Socket;
                Socket.connectToHost(QHostAddress::LocalHost, Port.toUShort());
                return Socket.waitForConnected(50);
            },
            20000));
        Path = "127.0.0.1/" + Port + ':' + Folder.filePath("TAVORIN.GDB");
        ASSERT_TRUE(QFile::copy(BuildPath("sample.fdb"), Folder.filePath("TAVORIN.GDB")));
        First.Connect(Path, "SYSDBA", "secret");
    }
    ~DatabaseServer() override
    {
        Process.kill();
        Process.waitForFinished();
    }

    QTemporaryDir Folder;
    QProcess Process;
    QString Path;
    TDatabase First;
};

} // namespace

TEST_F(DatabaseServer, TellsEveryWorkstationEachTime)
{
    constexpr int Workstations = 5;
    std::vector<std::unique_ptr<TDatabase>> Others;
    std::vector<std::unique_ptr<TDatabaseEvents>> Events;
    int Heard = 0;
    for (int At = 0; At < Workstations; ++At) {
        Others.push_back(std::make_unique<TDatabase>());
        Others.back()->ConnectLike(First);
        Events.push_back(std::make_unique<TDatabaseEvents>(*Others.back()));
        QObject::connect(Events.back().get(), &TDatabaseEvents::Happened, [&] { ++Heard; });
        Events.back()->Listen({"INV_START", "INV_END"});
    }
    QTest::qWait(200);
    for (const int Times : {1, 2, 3}) {
        TTransaction Transaction(First);
        CallProcedure(Transaction, "SP_NOTIFY_ALL_OF", {{"AEVENT_NAME", "INV_END"}});
        Transaction.Commit();
        EXPECT_TRUE(QTest::qWaitFor([&] { return Heard == Times * Workstations; })) << Heard;
    }
}

TEST_F(DatabaseServer, RefusesAWrongPasswordAndMayGoAway)
{
    const auto Failure = [](const std::function<void()>& Work) {
        try {
            Work();
            return std::pair(QString("nothing"), false);
        } catch (const EDatabaseError& Error) {
            return std::pair(Error.Message().section("\r\n", 0, 0), Error.IsConnectionLost());
        }
    };
    TDatabase Second;
    EXPECT_EQ(Failure([&] { Second.Connect(Path, "SYSDBA", "wrong"); }),
              std::pair(QString("Името или паролата за базата данни са грешни. Проверете ги в локалните "
                                "настройки."),
                        false));
    TTransaction Transaction(First);
    Execute(Transaction, "UPDATE ARTICLE_GROUP SET NAME = 'x' WHERE ID = 1");
    Process.kill();
    Process.waitForFinished();
    const std::pair Lost(QString("Връзката със сървъра на базата данни прекъсна."), true);
    EXPECT_EQ(Failure([&] { Transaction.Commit(); }), Lost);
    EXPECT_EQ(Failure([&] { Execute(Transaction, "DELETE FROM DUMMY"); }), Lost);
}
