#include "Src/orders/distributor/DistributorServer.h"
#include "Tests/Peers/orders/OrderServer.h"

namespace {

const QString OrderName = "250303S090507.lib";
const QStringList Order = {"012\t4711", "011\t100007\t\tТервадол & Ко\t3", "011\t100008\t\tИбрелан\t1"};

// The settings of a pharmacy, with short times to wait.
TDistributorAccess AccessTo(const TOrderServer& Peer)
{
    TDistributorAccess Access;
    Access.Pharmacy.Name = "Аптека \"Здраве\"";
    Access.Pharmacy.PharmacyNo = "12-345";
    Access.Pharmacy.Password = "parola";
    Access.Pharmacy.CustomerCode = 4711;
    Access.Hosts = {TOrderServer::FirstAddress, TOrderServer::SecondAddress};
    Access.Port = Peer.Port();
    Access.ConnectTimeout = 2000;
    Access.ReadTimeout = 1500; // long enough for a busy computer
    Access.Attempts = 2;
    Access.AttemptPause = Access.StatusPause = 10;
    return Access;
}

class DistributorServer : public testing::Test {
protected:
    TOrderServer Peer;
    TDistributorServer Server{AccessTo(Peer)};

    void TearDown() override { EXPECT_EQ(Peer.Complaints(), QStringList()); }
};

} // namespace

TEST_F(DistributorServer, AnswersQuestions)
{
    Peer.SoldOut = {"205"};
    Server.Login();
    EXPECT_EQ(Server.Available({"101", "205"}, {3, 1}), QStringList{"101"});
    EXPECT_EQ(Server.DeliveredToday(), QStringList{"205"});
    const auto Rebate = Server.Rebate(QDate(2025, 3, 1), QDate(2025, 3, 31));
    EXPECT_EQ(Rebate.Own, Currency::FromUnits(120'5000));
    EXPECT_TRUE(Rebate.IsAllowed);
    EXPECT_EQ(Server.Terms().Routes, Peer.Routes);
    EXPECT_EQ(Server.Terms().Fund.DaysOfPayment, 60);
    EXPECT_GT(Server.Turnover(QDate(2025, 3, 1), QDate(2025, 3, 31)).Total, Currency(0));
}

TEST_F(DistributorServer, RefusesAStranger)
{
    TDistributorAccess Access = Server.Access();
    Access.Pharmacy.Password = "друга";
    EXPECT_THROW(TDistributorServer(Access).Login(), EAccessDenied);
}

// The supplier must get each order once, wherever the connection is cut.
TEST_F(DistributorServer, SendsAnOrderOnce)
{
    struct TCase {
        const char* What;
        TOrderServer::EFault Fault;
        int Times;
        QList<int> StatusCodes;
        int Sent; // how often the order arrives
        int Code; // the status that the program learns
    };
    using enum TOrderServer::EFault;
    for (const TCase& Case : std::initializer_list<TCase>{
             {"accepted", None, 0, {}, 1, 1},
             {"lost before it came", SilentBefore, 1, {}, 1, 1},
             {"answer lost", SilentAfter, 1, {}, 1, 1},
             {"answer lost, still being processed", SilentAfter, 1, {0, 0, 0}, 1, 0},
             {"answer lost, processed a little later", SilentAfter, 1, {0, 1}, 1, 1},
             {"refused once", Refusing, 1, {}, 1, 1},
         }) {
        SCOPED_TRACE(Case.What);
        const QString Name = QString("25030%1S090507.lib").arg(Peer.Orders().size());
        Peer.Fail(Case.Fault, Case.Times);
        Peer.AnswerStatus(Case.StatusCodes);
        Server.Login();
        EXPECT_EQ(Server.Submit(Name, Order).Code, Case.Code);
        EXPECT_EQ(Peer.Orders()[Name].Times, Case.Sent);
        EXPECT_EQ(Peer.Orders()[Name].Lines, Order);
    }
}

TEST_F(DistributorServer, SaysWhenAnOrderIsNotTaken)
{
    Server.Login();
    Peer.Fail(TOrderServer::EFault::Refusing);
    EXPECT_THROW(Server.Submit(OrderName, Order), ERefused);
    EXPECT_TRUE(Peer.Orders().isEmpty());
}

TEST_F(DistributorServer, GoesToTheSecondServerAndBack)
{
    QStringList Steps;
    Server.OnStep = [&](const QString& Text) { Steps += Text; };
    Server.Login();
    Peer.SetFirstDead(true);
    QThread::msleep(100);
    Server.Login();
    EXPECT_TRUE(Steps.contains("Опит за свързване (2)..."));
    EXPECT_EQ(Steps.count("Свързване със сървър 2..."), 1);
    EXPECT_EQ(Server.Available({"101"}, {1}), QStringList{"101"}); // asks the server that has answered before
    EXPECT_FALSE(Peer.WasFirstAsked());
    Steps.clear();
    Server.Login(); // doesn't try the dead server first
    EXPECT_FALSE(Steps.contains("Опит за свързване (2)..."));
    Peer.SetFirstDead(false);
    QThread::msleep(100);
    Server.Login();
    EXPECT_TRUE(Peer.WasFirstAsked());
}

TEST_F(DistributorServer, KeepsItsOrderWhenNobodyCanTell)
{
    Server.Login();
    Peer.Fail(TOrderServer::EFault::SilentAfter);
    int Asked = 0;
    Server.OnStatusUnknown = [&] { return ++Asked < 2; };
    Server.OnWaiting = [&](bool) {
        if (!Peer.Orders().isEmpty())
            Peer.Passwords.clear(); // from now on the server answers no questions
    };
    EXPECT_THROW(Server.Submit(OrderName, Order), ENoAnswer);
    EXPECT_EQ(Asked, 2);
}

TEST(ReceivedFileName, IsBareAndHarmless)
{
    for (const auto& [Received, Kept] : std::initializer_list<std::pair<const char*, const char*>>{
             {"0005000001.S$$", "0005000001.S$$"},
             {"..\\..\\autoexec.bat", "autoexec.bat.txt"},
             {"/etc/passwd", "passwd.txt"},
             {"a_OTKAZI.TXT", "a_OTKAZI.TXT"},
             {"", ""}})
        EXPECT_EQ(ReceivedFileName(Received), Kept);
}
