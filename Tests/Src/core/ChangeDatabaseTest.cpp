#include "Platform/db/DatabaseError.h"

#include "Platform/forms/Guard.h"
#include "Platform/forms/HeldTimers.h"
#include "Src/core/Failures.h"
#include "Tests/Folders.h"
#include "Tests/Support/Pharmacy.h"
#include "Tests/Support/TestServer.h"

#include <QScopedValueRollback>
#include <QSemaphore>
#include <QSignalSpy>
#include <QTest>
#include <QTimer>

#include <ibase.h>

#include <barrier>
#include <csignal>
#include <thread>

namespace {

class ChangingDatabase : public TPharmacyTest {
protected:
    bool TakesThere(TLock Lock)
    {
        const bool Taken = CallProcedure(Pharmacy.Transaction(), "SP_LOCK_RESOURCE",
                                         {{"ARESOURCE_ID", Lock}})["ALOCK_SUCCESS"] == "T";
        Pharmacy.Transaction().Commit();
        return Taken;
    }
};

class ChangingOnAServer : public testing::Test {
protected:
    void SetUp() override
    {
        if (!TTestServer::IsAvailable())
            GTEST_SKIP() << "There is no database server here; ./test brings one.";
        Module.Connect(Server.emplace(BuildPath("sample.fdb")).Path(), "SYSDBA", TTestServer::Password);
    }

    std::optional<TTestServer> Server;
    TDM Module;
};

// The server would wait long for each row. So when the wait ends
// before the row is free, it was the unit that lost patience.
void ExpectOnePatience(TDatabase& Database)
{
    TDatabase Second;
    Second.ConnectLike(Database);
    TTransaction Holding(Second);
    QueueForLocks(Holding, {lkArticles});
    const QVariant Holder = FirstValue(Holding, "SELECT CURRENT_CONNECTION FROM DUMMY");
    QSemaphore Refused;
    const std::jthread LettingGo([&] {
        Refused.tryAcquire(1, 40000);
        Holding.Commit();
    });
    Database.PatienceSeconds = 120;
    ChangeDatabase({lkSales}, [&] {
        Database.PatienceSeconds = 1;
        try {
            ChangeDatabase({lkStock, lkArticles}, [] { ADD_FAILURE() << "it waited as long as the server"; });
        } catch (const ELocked& Locked) {
            EXPECT_EQ(Locked.Holder, Holder);
        }
        EXPECT_EQ(GetQueryValue("SELECT COUNT(*) FROM DUMMY"), 1) << "the stop has hit a later statement";
    });
    Refused.release();
}

} // namespace

TEST_F(ChangingDatabase, CommitsAllOrNothing)
{
    const QString Count = "SELECT COUNT(*) FROM ARTICLE_GROUP";
    const int Before = There(Count).toInt();
    const auto Add = [](const char* Name) {
        ExecSQL("INSERT INTO ARTICLE_GROUP (ID, NAME) VALUES (:ID, :NAME)",
                {{"ID", NextID("ARTICLE_GROUP_ID")}, {"NAME", Name}});
    };
    ChangeDatabase({lkStock}, [&] {
        Add("една");
        ChangeDatabase({lkStock, lkArticles}, [&] { Add("две"); });
        EXPECT_EQ(There(Count), Before) << "the inner unit committed";
        EXPECT_FALSE(TakesThere(lkArticles)) << "the inner unit's lock went before its commit";
    });
    EXPECT_EQ(There(Count), Before + 2);
    EXPECT_THROW(ChangeDatabase({lkArticles},
                                [&] {
                                    ChangeDatabase({}, [&] { Add("три"); });
                                    throw EError("не");
                                }),
                 EError);
    EXPECT_EQ(There(Count), Before + 2);
    EXPECT_EQ(GetQueryValue(Count), Before + 2);
    EXPECT_TRUE(TakesThere(lkArticles));
}

TEST_F(ChangingDatabase, AFailedPartLeavesTheRest)
{
    const auto Rename = [](int ID, const QString& Name) {
        ExecSQL("UPDATE ARTICLE_GROUP SET NAME = :NAME WHERE ID = :ID", {{"NAME", Name}, {"ID", ID}});
    };
    const QString Names =
        "SELECT LIST(NAME) FROM (SELECT NAME FROM ARTICLE_GROUP WHERE ID BETWEEN 1 AND 3 ORDER BY ID)";
    ChangeDatabase({}, [&] { Rename(1, "а"), Rename(2, "б"), Rename(3, "в"); });
    ChangeDatabase({}, [&] {
        Rename(1, "едно");
        const auto Part = [&] {
            Rename(2, "две");
            ChangeDatabase({}, [&] { Rename(3, "три"); });
            throw EError("не");
        };
        EXPECT_THROW(ChangeDatabase({}, Part), EError);
    });
    EXPECT_EQ(There(Names), "едно,б,в");
}

TEST_F(ChangingDatabase, IsTheOnlyWayToWrite)
{
    const auto Everything = OpenQuery("SELECT ID FROM SALE_ITEM");
    std::unique_ptr<TQuery> FromInside;
    ChangeDatabase({}, [&] { FromInside = OpenQuery("SELECT ID FROM SALE_ITEM"); });
    EXPECT_EQ(Everything->RowCount(), There("SELECT COUNT(*) FROM SALE_ITEM")) << "a half read list goes on";
    EXPECT_EQ(FromInside->RowCount(), Everything->RowCount());
    EXPECT_THROW(ExecSQL("UPDATE ARTICLE_GROUP SET NAME = 'отвън' WHERE ID = 1"), EDatabaseError);
}

TEST_F(ChangingDatabase, ObjectsFollowWhatBecomesOfTheRows)
{
    QString Story;
    const auto Step = [&](QChar Name) {
        OnRollback([&Story, Name] { Story += '-' + QString(Name); });
        AfterCommit([&Story, Name] { Story += '+' + QString(Name); });
    };
    const auto Failing = [&] {
        Step('b');
        ChangeDatabase({}, [&] { Step('c'); });
        throw EError("не");
    };
    ChangeDatabase({}, [&] {
        Step('a');
        EXPECT_THROW(ChangeDatabase({}, Failing), EError);
        Story += '.';
    });
    EXPECT_THROW(ChangeDatabase({}, Failing), EError);
    EXPECT_EQ(Story, "-c-b.+a-c-b");

    Story.clear();
    const auto WithFailingSequel = [&] {
        AfterCommit([] { throw EError("не"); });
        Step('d');
    };
    EXPECT_THROW(ChangeDatabase({}, WithFailingSequel), EError);
    EXPECT_EQ(Story, "+d");
}

TEST_F(ChangingDatabase, TimersCallsAndEventsWaitUntilItHasEnded)
{
    QSignalSpy Heard(&Module.Events, &TDatabaseEvents::Happened);
    int Fired = 0;
    QTimer::singleShot(1, &Module, [&] { ++Fired; });
    CallSoon(&Module, [&] { ++Fired; });
    auto Closed = std::make_unique<QObject>();
    CallSoon(Closed.get(), [] { ADD_FAILURE() << "called for a window that has gone"; });
    ChangeDatabase({}, [&] {
        CallProcedure(Pharmacy.Transaction(), "SP_NOTIFY_ALL_OF", {{"AEVENT_NAME", "INV_END"}});
        Pharmacy.Transaction().Commit();
        QTest::qWait(200); // handles events, as a wait window does
        Closed.reset();
        EXPECT_EQ(Fired, 0);
        EXPECT_TRUE(Heard.isEmpty());
    });
    EXPECT_TRUE(QTest::qWaitFor([&] { return Fired == 2 && Heard.size() == 1; }));
}

TEST_F(ChangingDatabase, WaitsForASlowHolder)
{
    Module.MainDatabase.PatienceSeconds = 30;
    There("SELECT ID FROM LOCKS WHERE ID = 2 WITH LOCK");
    Execute(Pharmacy.Transaction(), "UPDATE ARTICLE_GROUP SET NAME = 'бавно' WHERE ID = 1");
    const std::jthread Slow([this] {
        QThread::msleep(500);
        Pharmacy.Transaction().Commit();
    });
    ChangeDatabase({lkMoves, lkStock},
                   [] { EXPECT_EQ(GetQueryValue("SELECT NAME FROM ARTICLE_GROUP WHERE ID = 1"), "бавно"); });
}

TEST_F(ChangingDatabase, WaitsUntilAMarkedLockIsReleased)
{
    Module.MainDatabase.PatienceSeconds = 30;
    ASSERT_TRUE(TakesThere(lkSales));
    const std::jthread Releasing([this] {
        QThread::msleep(300);
        CallProcedure(Pharmacy.Transaction(), "SP_UNLOCK_RESOURCE", {{"ARESOURCE_ID", lkSales}});
        Pharmacy.Transaction().Commit();
    });
    ChangeDatabase({lkSales}, [] { EXPECT_EQ(LockHolder(lkSales), ""); });
}

TEST_F(ChangingDatabase, OfWorkstationsThatAskAtOnceOneGetsTheLastingLock)
{
    constexpr int Workstations = 2, Rounds = 50;
    std::barrier Together(Workstations);
    std::array<int, Rounds> Takers{};
    const auto Work = [&] {
        TDatabase Own;
        Own.Connect(Pharmacy.Path());
        TTransaction Transaction(Own);
        const auto Call = [&](const char* Procedure) {
            const auto Answer = CallProcedure(Transaction, Procedure, {{"ARESOURCE_ID", lkAgencyReport}});
            Transaction.Commit();
            return Answer;
        };
        for (int& Taken : Takers) {
            Together.arrive_and_wait();
            const bool IsMine = Call("SP_LOCK_RESOURCE")["ALOCK_SUCCESS"] == "T";
            std::atomic_ref(Taken) += IsMine;
            Together.arrive_and_wait();
            if (IsMine)
                Call("SP_UNLOCK_RESOURCE");
        }
    };
    {
        const std::jthread Other(Work);
        Work();
    }
    EXPECT_THAT(Takers, testing::Each(1));
}

TEST_F(ChangingDatabase, AFrozenHolderIsNamedAndCanBeCutOff)
{
    InstallFailureHandler(false);
    for (const char* Held :
         {"SELECT ID FROM LOCKS WHERE ID = 2 WITH LOCK", "SELECT ID FROM SHELF WHERE ID = 2 WITH LOCK"}) {
        TDatabase Frozen;
        Frozen.Connect(Pharmacy.Path());
        TTransaction Holding(Frozen);
        FirstValue(Holding, Held);
        int Commits = 0;
        const auto Rename = [&] {
            ChangeDatabase({lkStock}, [] { ExecSQL("UPDATE SHELF SET NAME = 'нов' WHERE ID = 2"); });
            ++Commits;
        };
        for (const char* Button : {"OK", "Disconnect"}) {
            Answers.Click(Button);
            Guarded(Rename);
            EXPECT_TRUE(Answers.Seen().last().contains("Друга работна станция (на същия компютър)")) << Held;
        }
        EXPECT_EQ(Commits, 0);
        Module.MainDatabase.PatienceSeconds = 10;
        Rename();
        Module.MainDatabase.PatienceSeconds = 1;
    }
}

TEST_F(ChangingDatabase, OthersHearOfItWhenTheyCanSeeIt)
{
    TDatabaseEvents Events(Pharmacy.Database());
    QSignalSpy Heard(&Events, &TDatabaseEvents::Happened);
    Events.Listen({"INV_START"});
    ChangeDatabase({}, [&] {
        PostDatabaseEvent("INV_START");
        EXPECT_FALSE(Heard.wait(50));
    });
    EXPECT_TRUE(Heard.wait(20000));
}

TEST_F(ChangingDatabase, NothingIsSavedWhenTheConnectionIsLost)
{
    const QString Name = "SELECT NAME FROM ARTICLE_GROUP WHERE ID = 1";
    const QVariant Before = There(Name), Connection = GetQueryValue("SELECT CURRENT_CONNECTION FROM DUMMY");
    try {
        ChangeDatabase({lkSales}, [&] {
            ExecSQL("UPDATE ARTICLE_GROUP SET NAME = 'наполовина' WHERE ID = 1");
            Execute(Pharmacy.Transaction(), "DELETE FROM MON$ATTACHMENTS WHERE MON$ATTACHMENT_ID = :ID",
                    {{"ID", Connection}});
            Pharmacy.Transaction().Commit();
        });
        ADD_FAILURE() << "told that it was saved";
    } catch (const EDatabaseError& Error) {
        EXPECT_TRUE(Error.IsConnectionLost()) << qPrintable(Error.ServerText());
    }
    EXPECT_EQ(There(Name), Before);
    EXPECT_TRUE(TakesThere(lkSales));
}

TEST_F(ChangingDatabase, ALostAnswerToTheCommitIsAskedFor)
{
    QString Story;
    const auto Add = [&] {
        ChangeDatabase({lkArticles}, [&] {
            ExecSQL("INSERT INTO ARTICLE_GROUP (ID, NAME) VALUES (:ID, 'една')",
                    {{"ID", NextID("ARTICLE_GROUP_ID")}});
            OnRollback([&] { Story += '-'; });
            AfterCommit([&] { Story += '+'; });
        });
    };
    const int Before = RowsOf("ARTICLE_GROUP");
    const QScopedValueRollback Committing(CommitUnit);
    for (const auto& Reaches : {&TTransaction::Commit, &TTransaction::Rollback}) {
        CommitUnit = [=](TTransaction& Unit) {
            (Unit.*Reaches)();
            throw EDatabaseError("Връзката прекъсна", {}, isc_net_read_err, -902);
        };
        Answers.Click("Retry");
        if (Reaches == &TTransaction::Commit)
            Add();
        else
            EXPECT_REFUSAL(Add(), "Връзката беше прекъсната и нищо");
    }
    EXPECT_EQ(Story, "+-");
    EXPECT_EQ(RowsOf("ARTICLE_GROUP"), Before + 1);
    EXPECT_TRUE(TakesThere(lkArticles));
}

TEST_F(ChangingDatabase, ALockOfADeadWorkstationIsFree)
{
    TDatabase Third;
    Third.Connect(Pharmacy.Path());
    {
        TTransaction Transaction(Third);
        CallProcedure(Transaction, "SP_LOCK_RESOURCE", {{"ARESOURCE_ID", lkSales}});
        Transaction.Commit();
    }
    EXPECT_FALSE(TakesThere(lkSales));
    Third.Disconnect(); // the connection ends without freeing its lock
    bool Ran = false;
    ChangeDatabase({lkSales}, [&] { Ran = true; });
    EXPECT_TRUE(Ran);
}

TEST_F(ChangingDatabase, StopsWhenALockStaysHeld)
{
    ASSERT_TRUE(TakesThere(lkSales));
    bool Ran = false;
    EXPECT_THROW(ChangeDatabase({lkStock, lkSales}, [&] { Ran = true; }), ELocked);
    EXPECT_FALSE(Ran);
    EXPECT_TRUE(TakesThere(lkStock));
    EXPECT_FALSE(TakesThere(lkSales)) << "somebody else's lock was released";
}

TEST_F(ChangingDatabase, HasOnePatienceForAllItsLocks)
{
    ExpectOnePatience(Module.MainDatabase);
}

TEST_F(ChangingOnAServer, HasOnePatienceForAllItsLocks)
{
    ExpectOnePatience(Module.MainDatabase);
}

TEST_F(ChangingOnAServer, GoesOnWhenTheHolderIsKilled)
{
    QProcess Holder;
    Holder.start("isql-fb", {"-q", "-user", "SYSDBA", "-password", TTestServer::Password, Server->Path()});
    Holder.write(R"(DELETE FROM DUMMY;
                    SELECT 'in hand' FROM LOCKS WHERE ID = 2 WITH LOCK;
                    )");
    for (QByteArray Said; !Said.contains("in hand"); Said += Holder.readAll())
        ASSERT_TRUE(Holder.waitForReadyRead());
    std::atomic<bool> IsKilled = false;
    const std::jthread Killer([&, Process = static_cast<pid_t>(Holder.processId())] {
        QThread::msleep(500);
        IsKilled = true;
        kill(Process, SIGKILL);
    });
    ChangeDatabase({lkStock}, [&] {
        EXPECT_TRUE(IsKilled) << "the lock was had while its holder lived";
        EXPECT_EQ(GetQueryValue("SELECT COUNT(*) FROM DUMMY"), 1);
    });
    Holder.waitForFinished();
}

TEST_F(ChangingOnAServer, ReconnectingGivesASilentOneUp)
{
    Module.MainDatabase.PatienceSeconds = 2;
    Module.MainDatabase.WatchServer();
    Server->Freeze();
    const QDeadlineTimer LongAfter(std::chrono::seconds(60)); // the library alone would wait for 180
    EXPECT_THROW(Module.Reconnect(), EDatabaseError);
    EXPECT_FALSE(LongAfter.hasExpired());
    Server->Kill();
}
