#include "Platform/db/Database.h"
#include "Platform/db/DatabaseError.h"
#include "Platform/db/DatabaseEvents.h"
#include "Platform/db/Routines.h"
#include "Tests/Folders.h"
#include "Tests/Support/TestServer.h"

#include <QSignalSpy>
#include <QTest>

#include <gtest/gtest.h>

namespace {

// Tests over the network, as in every pharmacy with more than one workstation.
class DatabaseServer : public testing::Test {
protected:
    void SetUp() override
    {
        if (!TTestServer::IsAvailable())
            GTEST_SKIP() << "There is no database server here; ./test brings one.";
        Path = Server.emplace(BuildPath("sample.fdb")).Path();
        First.Connect(Path, "SYSDBA", TTestServer::Password);
    }

    std::optional<TTestServer> Server;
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
            return std::pair(Error.Message(), Error.IsConnectionLost());
        }
    };
    TDatabase Second;
    EXPECT_EQ(
        Failure([&] { Second.Connect(Path, "SYSDBA", "wrong"); }),
        std::pair(
            QString(
                "Името или паролата за базата данни са грешни. Проверете ги в локалните "
                "настройки.\r\nАко са верни, задайте паролата на сървъра наново: той може още да я пази по "
                "стар начин."),
            false));
    TTransaction Transaction(First);
    Execute(Transaction, "UPDATE ARTICLE_GROUP SET NAME = 'x' WHERE ID = 1");
    const char DoubleKey[] = "INSERT INTO ARTICLE_GROUP (ID, NAME) VALUES (1, 'y')";
    EXPECT_FALSE(Failure([&] { Execute(Transaction, DoubleKey); }).second);
    Server->Kill(); // the library would now report the last refusal again
    const std::pair Lost(
        QString("Връзката със сървъра на базата данни прекъсна. Опитайте отново."), true);
    EXPECT_EQ(Failure([&] { Transaction.Commit(); }), Lost);
    EXPECT_EQ(Failure([&] { Execute(Transaction, "DELETE FROM DUMMY"); }), Lost);
}

TEST_F(DatabaseServer, ASilentOneIsLostButABusyOneIsWaitedFor)
{
    TDatabase Second;
    Second.ConnectLike(First);
    TTransaction Holding(Second), Waiting(First);
    Execute(Holding, "UPDATE ARTICLE_GROUP SET NAME = 'x' WHERE ID = 1");
    First.PatienceSeconds = 7;
    Waiting.Start();
    First.PatienceSeconds = 4;
    First.WatchServer();
    const auto Failure = [&](const QString& Sql) {
        try {
            Execute(Waiting, Sql);
            return EDatabaseError({}, {}, 0, 0);
        } catch (const EDatabaseError& Error) {
            return Error;
        }
    };
    EXPECT_TRUE(Failure("UPDATE ARTICLE_GROUP SET NAME = 'y' WHERE ID = 1").IsConflict());
    First.Ping();
    Server->Freeze();
    const EDatabaseError Silence = Failure("DELETE FROM DUMMY");
    EXPECT_TRUE(Silence.IsConnectionLost()) << qPrintable(Silence.ServerText());
    EXPECT_FALSE(Silence.Message().contains(Silence.ServerText())) << Silence.what();
    Server->Kill();
}

TEST_F(DatabaseServer, NeitherComingNorGoingWaitsForASilentOne)
{
    TDatabaseEvents Events(First);
    Events.Listen({"INV_END"});
    TDatabase Second;
    First.PatienceSeconds = Second.PatienceSeconds = 2;
    First.WatchServer();
    Server->Freeze();
    const QDeadlineTimer LongAfter(std::chrono::seconds(60)); // the library alone would wait for 180
    try {
        Second.ConnectLike(First);
        ADD_FAILURE() << "connected";
    } catch (const EDatabaseError& Error) {
        EXPECT_TRUE(Error.IsConnectionLost()) << qPrintable(Error.ServerText());
        EXPECT_FALSE(Error.Message().contains(Error.ServerText())) << Error.what();
    }
    First.Disconnect();
    EXPECT_FALSE(LongAfter.hasExpired());
    Server->Kill();
}
