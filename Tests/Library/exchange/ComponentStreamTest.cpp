#include "Library/exchange/ComponentClient.h"
#include "Platform/values/Currency.h"
#include "Platform/values/Errors.h"

#include <QDateTime>
#include <QElapsedTimer>
#include <QScopeGuard>
#include <QTcpServer>
#include <QTcpSocket>
#include <QThread>

#include <gtest/gtest.h>

namespace {

using enum TComponentKind;

const std::vector<TComponentClass> Classes = {
    {"TPerson", "", {{"Name", Text}, {"Code", Integer}}},
    {"TItem", "", {{"File", Text}, {"Rows", Lines}}},
    {"TBase", "", {{"Customer", Object, "TPerson"}}, {{"Data", Bytes}}},
    {"TOrder",
     "TBase",
     {{"Accepted", Boolean}, {"Sum", Amount}, {"At", Moment}, {"Rows", Lines}, {"Items", Items, "TItem"}}},
};
const TComponentProtocol Protocol(Classes);

// The bytes of a component's values, without its head and its end.
QByteArray BytesOf(const QString& Class, const QVariantHash& Values)
{
    const QByteArray Head = "TPF0" + QByteArray(1, static_cast<char>(Class.size())) + Class.toLatin1() + '\0';
    const QByteArray Stream = Protocol.Write({Class, Values});
    EXPECT_TRUE(Stream.startsWith(Head) && Stream.endsWith(QByteArray(2, 0)));
    return Stream.mid(Head.size()).chopped(2);
}

// A server that takes one message, answers with these bytes and hangs up.
class TOneReply {
public:
    explicit TOneReply(const QByteArray& Reply, int MsBetweenBytes = 0)
    {
        FThread.reset(QThread::create([this, Reply, MsBetweenBytes] {
            QTcpServer Server;
            Server.listen(QHostAddress::LocalHost);
            FPort = Server.serverPort();
            if (!Server.waitForNewConnection(5000))
                return;
            QTcpSocket& Socket = *Server.nextPendingConnection();
            Socket.waitForReadyRead(1000);
            FReceived = Socket.readAll();
            for (qsizetype At = 0; At < Reply.size() && MsBetweenBytes > 0; ++At) {
                Socket.write(Reply.mid(At, 1));
                if (!Socket.waitForBytesWritten(1000) || Socket.waitForDisconnected(MsBetweenBytes))
                    return;
            }
            if (MsBetweenBytes == 0)
                Socket.write(Reply);
            Socket.disconnectFromHost();
            if (Socket.state() != QAbstractSocket::UnconnectedState)
                Socket.waitForDisconnected(1000);
        }));
        FThread->start();
        while (FPort == 0)
            QThread::msleep(1);
    }
    ~TOneReply() { FThread->wait(); }

    int Port() const { return FPort; }
    QByteArray Received()
    {
        FThread->wait();
        return FReceived;
    }

private:
    std::unique_ptr<QThread> FThread;
    std::atomic<int> FPort = 0;
    QByteArray FReceived;
};

} // namespace

TEST(ComponentStream, WritesEachValueInItsShortestForm)
{
    const QString Cyrillic = "Аптека", Mixed = "Аптека No. 1";
    const auto Code = [](int Value) { return BytesOf("TPerson", {{"Code", Value}}).mid(5).toHex(); };
    EXPECT_EQ(Code(100), "0264");
    EXPECT_EQ(Code(-129), "037fff");
    EXPECT_EQ(Code(1000), "03e803");
    EXPECT_EQ(Code(70000), "0470110100");

    const auto Name = [](const QString& Value) {
        return BytesOf("TPerson", {{"Name", Value}}).mid(5).chopped(7); // without the code behind it
    };
    EXPECT_EQ(Name("abc"), "\x06\x03"
                           "abc");
    EXPECT_EQ(Name(QString(256, 'a')), QByteArray("\x0C\0\1\0\0", 5) + QByteArray(256, 'a'));
    EXPECT_EQ(Name(Cyrillic).toHex(), "1206000000"
                                      "10043f04420435043a043004");
    EXPECT_EQ(Name(Mixed), QByteArray("\x14\x12\0\0\0", 5) + Mixed.toUtf8());
    EXPECT_EQ(BytesOf("TPerson", {}).toHex(), "04" + QByteArray("Code").toHex() + "0200");
}

TEST(ComponentStream, NamesThePropertiesOfObjectsAndLists)
{
    constexpr char Expected[] = "\x0D"
                                "Customer.Name\6\1a"
                                "\x0D"
                                "Customer.Code\2\0"
                                "\x08"
                                "Accepted\x08"
                                "\x0C"
                                "Rows.Strings\1"
                                "\6\5"
                                "011\t1"
                                "\x14\2\0\0\0\xD0\xAF\0"
                                "\5Items\x0E\0"
                                "\4Data\x0A\0\0\0";
    EXPECT_EQ(BytesOf("TOrder", {{"Customer.Name", "a"}, {"Rows", QStringList{"011\t1", "Я"}}}),
              QByteArray(Expected, sizeof(Expected)));
    EXPECT_THROW(Protocol.Write({"TPerson", {{"Surname", "a"}}}), EAssertion);
}

TEST(ComponentStream, ReadsWhatItWrites)
{
    const QVariantHash Values = {
        {"Customer.Name", "Аптека \"Здраве\""},
        {"Customer.Code", 70000},
        {"Accepted", true},
        {"Sum", Currency::FromUnits(12'3456)},
        {"At", QDateTime(QDate(2025, 3, 4), QTime(16, 30))},
        {"Rows", QStringList{"", "ред"}},
        {"Items", QVariantList{QVariantHash{{"File", "1.S$$"}, {"Rows", QStringList{"a"}}}}},
        {"Data", QByteArray("\0\1", 2)},
    };
    const TComponent Read = Protocol.Read(Protocol.Write({"TOrder", Values}));
    EXPECT_EQ(Read.Class, "TOrder");
    for (const QString& Name : Values.keys())
        EXPECT_EQ(Read[Name], Values[Name]) << Name.toStdString();
}

TEST(ComponentStream, RefusesWhatIsDamagedOrUnknown)
{
    const QByteArray Whole = Protocol.Write({"TOrder", {{"Rows", QStringList{"a", "б"}}}});
    for (qsizetype Size = 0; Size < Whole.size() - 1; ++Size)
        EXPECT_REFUSAL(Protocol.Read(Whole.first(Size)), "Полученият отговор не може да бъде") << Size;
    for (const char* Part : {"TPF0", "TOrder", "Accepted", "Rows"}) {
        QByteArray Changed = Whole;
        EXPECT_THROW(Protocol.Read(Changed.replace(Part, QByteArray(Part).toLower())), EError) << Part;
    }
    QByteArray Endless = Whole;
    Endless.replace(QByteArray("\4Data\x0A\0\0\0\0", 10), QByteArray("\4Data\x0A\xFF\xFF\xFF\xFF", 10));
    EXPECT_REFUSAL(Protocol.Read(Endless), "Полученият отговор не може да бъде");
}

TEST(ComponentStream, WritesEmptyValuesWhereTheProtocolWantsThem)
{
    const QByteArray Stream = TComponentProtocol(Classes, true).Write({"TPerson", {}});
    EXPECT_TRUE(Stream.contains(QByteArray("\4Name\6\0\4Code\2\0", 14)));
}

TEST(ComponentClient, SendsTheLengthInFrontAndReadsOneReply)
{
    const QByteArray Reply = Protocol.Write({"TPerson", {{"Code", 5}}});
    TOneReply Server(QByteArray(3, 0) + static_cast<char>(Reply.size()) + Reply);
    TComponentClient Client(Protocol);
    Client.Host = "127.0.0.1";
    Client.Port = Server.Port();
    const TComponent Command{"TItem", {{"File", QString(300, 'a')}}};
    EXPECT_EQ(Client.Ask(Command, "TPerson")["Code"].toInt(), 5);
    const QByteArray Sent = Protocol.Write(Command);
    EXPECT_EQ(Server.Received(), QByteArray("\0\0\1", 3) + static_cast<char>(Sent.size() - 256) + Sent);
}

TEST(ComponentClient, TellsWhetherTheServerMayHaveTheCommand)
{
    const auto Ask = [](int Port) {
        TComponentClient Client(Protocol);
        Client.Host = "127.0.0.1";
        Client.Port = Port;
        Client.ReadTimeout = 1500;
        Client.Ask({"TItem", {}}, "TPerson");
    };
    const auto Frame = [](const QByteArray& Bytes) {
        return QByteArray(3, 0) + static_cast<char>(Bytes.size()) + Bytes;
    };
    for (const QByteArray& Reply :
         {QByteArray(), QByteArray("\0\0\0\5abc", 7), QByteArray("\xFF\xFF\xFF\xFF", 4), QByteArray(4, 0),
          QByteArray("\4\0\0\1a", 5), Frame("abc"), Frame(Protocol.Write({"TItem", {}}))}) {
        const TOneReply Server(Reply);
        try {
            Ask(Server.Port());
            ADD_FAILURE() << Reply.toHex().constData();
        } catch (const ENotConnected&) {
            ADD_FAILURE() << Reply.toHex().constData();
        } catch (const EError&) { // the bytes were refused
        }
    }
    EXPECT_THROW(Ask(1), ENotConnected);
}

TEST(ComponentClient, WaitsNoLongerThanItsLimitForBytesThatTrickleIn)
{
    const TOneReply Server(QByteArray("\0\0\0\xC8", 4) + QByteArray(200, 'x'), 50); // ten seconds for all
    TComponentClient Client(Protocol);
    Client.Host = "127.0.0.1";
    Client.Port = Server.Port();
    Client.TotalTimeout = 200;
    QElapsedTimer Waited;
    Waited.start();
    EXPECT_REFUSAL(Client.Ask({"TItem", {}}, "TPerson"), "Сървърът не отговори навреме");
    EXPECT_LT(Waited.elapsed(), 5000);
}

TEST(ComponentClient, CanBeGivenUpUntilTheCommandIsOnItsWay)
{
    TOneReply Server("");
    TComponentClient Client(Protocol);
    Client.Host = "127.0.0.1";
    Client.Port = Server.Port();
    Client.OnWaiting = [](bool IsSent) {
        EXPECT_FALSE(IsSent);
        throw EAbort();
    };
    EXPECT_THROW(Client.Ask({"TItem", {}}, "TPerson"), EAbort);
    EXPECT_EQ(Server.Received(), "");
}
