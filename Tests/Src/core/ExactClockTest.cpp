#include "Src/core/ExactClock.h"

#include "Platform/system/TimeServer.h"
#include "Tests/Support/Pharmacy.h"

#include <QNetworkDatagram>
#include <QSemaphore>
#include <QtEndian>
#include <QTest>
#include <QUdpSocket>

class ExactClock : public TPharmacyTest {
protected:
    QDateTime Local() const { return QDateTime({2024, 3, 5}, {10, 0}).addSecs(Seconds + SetBy); }
    qint64 Correction() { return Local().secsTo(Clock.Now()); }

    std::atomic<qint64> Seconds = 0, SetBy = 0, ServerAhead = 60, WitnessLater = 0, Queries = 0;
    TExactClock Clock{{[this] { return Local(); }, [this] { return Seconds * 1000; },
                       [this] {
                           ++Queries;
                           return Local().addSecs(ServerAhead - SetBy);
                       },
                       [this] { return Local().addSecs(ServerAhead - SetBy + WitnessLater); }}};
};

TEST_F(ExactClock, AsksEveryTwentyMinutesAndWhenTheClockWasSet)
{
    EXPECT_EQ(Correction(), 60);
    EXPECT_LT(GetQueryValue("SELECT RDB$GET_CONTEXT('USER_SESSION', 'ClientSysTimestampDelta') FROM DUMMY")
                  .toLongLong(),
              0);
    ServerAhead = 90;
    Seconds = 1199;
    EXPECT_EQ(Correction(), 60);
    Seconds = 1200;
    EXPECT_TRUE(QTest::qWaitFor([&] { return Correction() == 90; }));
    SetBy = -3600;
    EXPECT_EQ(Correction(), 3690);
    EXPECT_EQ(Queries, 3);
}

TEST_F(ExactClock, GoesByTheWorkstationForTenMinutesAfterABadAnswer)
{
    ServerAhead = -6 * 365 * 86400;
    EXPECT_EQ(Correction(), 0);
    ServerAhead = 60;
    Seconds = 599;
    EXPECT_EQ(Correction(), 0);
    Seconds = 600;
    EXPECT_TRUE(QTest::qWaitFor([&] { return Correction() == 60; }));
    EXPECT_EQ(Queries, 2);
}

TEST_F(ExactClock, OneServerAloneMovesItByAFewMinutesOnly)
{
    for (const qint64 Ahead : {-30 * 86400, 400}) {
        Clock.RefreshN18TimeOffset();
        ServerAhead = Ahead;
        WitnessLater = -Ahead; // the second server sees no difference
        Clock.RefreshN18TimeOffset();
        EXPECT_EQ(Correction(), 0);
        WitnessLater = 2;
        Clock.RefreshN18TimeOffset();
        EXPECT_EQ(Correction(), Ahead);
    }
}

TEST_F(ExactClock, IsWaitedForOnlyByWhoWantsToKnowTheTime)
{
    QSemaphore Answer;
    TExactClock Slow{{[this] { return Local(); },
                      [] { return 0; },
                      [&] {
                          Answer.acquire();
                          return Local().addSecs(60);
                      },
                      {}}};
    QElapsedTimer Waited;
    Waited.start();
    Slow.RefreshN18TimeOffset();
    EXPECT_LT(Waited.elapsed(), 4000);
    Answer.release();
    EXPECT_EQ(Local().secsTo(Slow.Now()), 60);
}

TEST_F(ExactClock, NeedsNoDatabase)
{
    Execute(Pharmacy.Transaction(), "DELETE FROM MON$ATTACHMENTS WHERE MON$ATTACHMENT_ID = :ID",
            {{"ID", GetQueryValue("SELECT CURRENT_CONNECTION FROM DUMMY")}});
    Pharmacy.Transaction().Commit();
    EXPECT_EQ(Correction(), 60);
}

TEST(TimeServer, IsBelievedOnlyWhenItAnswersOurQuestion)
{
    for (const bool Echoes : {true, false}) {
        QUdpSocket Server;
        ASSERT_TRUE(Server.bind(QHostAddress::LocalHost));
        auto Time = std::async(QueryTimeServer, "127.0.0.1", Server.localPort(), 5000);
        ASSERT_TRUE(Server.waitForReadyRead(5000));
        const QNetworkDatagram Question = Server.receiveDatagram();
        QByteArray Answer(48, 0);
        Answer.replace(0, 2, "\x24\x02");
        if (Echoes)
            Answer.replace(24, 8, Question.data().mid(40));
        qToBigEndian<quint32>(3918621600, Answer.data() + 40);
        Server.writeDatagram(Question.makeReply(Answer));
        const QDateTime Told = Time.get();
        ASSERT_EQ(Told.isValid(), Echoes);
        if (Echoes) {
            EXPECT_NEAR(QDateTime({2024, 3, 5}, {10, 0}, Qt::UTC).secsTo(Told), 0, 3);
        }
    }
}
