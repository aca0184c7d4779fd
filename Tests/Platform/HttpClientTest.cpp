#include "Platform/http/HttpClient.h"
#include "Platform/files/Files.h"
#include "Tests/Peers/http/HttpServer.h"

#include <QTemporaryDir>
#include <QTimer>

#include <gtest/gtest.h>

namespace {

QString FailureOf(const std::function<void()>& Request)
{
    try {
        Request();
    } catch (const EError& Error) {
        return Error.Message();
    }
    return "no failure";
}

// Answers with the request itself.
void Echo(const THTTPRequest& Request, QTcpSocket& Socket)
{
    Socket.write(THTTPServer::Reply(Request.Verb + " " + Request.Path + "\n" +
                                    Request.Header("Content-Type") + "\n" + Request.Header("X-Own") + "\n" +
                                    Request.Body));
}

} // namespace

TEST(HTTPClient, SendsWhatItIsGiven)
{
    THTTPServer Server(Echo);
    THTTPClient Client;
    Client.AddHeader("X-Own", "Nonce = \"a\",b");
    EXPECT_EQ(Client.Get(Server.Address() + "/list?no=1"), "GET /list?no=1\n\nNonce = \"a\",b\n");
    EXPECT_EQ(Client.Put(Server.Address() + "/sale", "<a/>", "application/xml"),
              "PUT /sale\napplication/xml\nNonce = \"a\",b\n<a/>");
    EXPECT_EQ(
        Client.PostForm(Server.Address() + "/", {{"order", "<№ 1&2>"}, {"x", "a b"}}),
        "POST /\napplication/x-www-form-urlencoded\nNonce = \"a\",b\norder=%3C%E2%84%96%201%262%3E&x=a%20b");
}

TEST(HTTPClient, TellsWhatWentWrong)
{
    THTTPServer Server([](const THTTPRequest& Request, QTcpSocket& Socket) {
        if (Request.Path == "/missing")
            Socket.write(THTTPServer::Reply("<html>", "404 Not Found"));
        else if (Request.Path == "/moved")
            Socket.write(THTTPServer::Reply("", "302 Found", "Location: /missing\r\n"));
        else if (Request.Path == "/cut")
            Socket.write("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf");
        else if (Request.Path == "/silent")
            Socket.waitForDisconnected();
    });
    THTTPClient Client;
    Client.ReadTimeout = 300;
    const auto Get = [&](const QString& Path) {
        return FailureOf([&] { Client.Get(Server.Address() + Path); });
    };
    const QString Missing = Get("/missing");
    EXPECT_TRUE(Missing.startsWith("HTTP/1.1 404 Not Found\r\n") &&
                Missing.endsWith("Проверете адреса в настройките."));
    EXPECT_TRUE(Get("/moved").startsWith("HTTP/1.1 302 Found"));
    Client.FollowRedirects = true;
    EXPECT_EQ(Get("/moved"), Missing);
    EXPECT_TRUE(Get("/cut").contains("прекъсна връзката"));
    EXPECT_TRUE(Get("/silent").contains("не отговори навреме"));

    // When nothing was sent, the error has a class of its own, so that callers can tell it from a bad answer.
    const QString Refused = FailureOf([&] { Client.Get("http://127.0.0.1:1/http/secret"); });
    EXPECT_EQ(Refused, "Сървърът 127.0.0.1:1 не приема връзка. Проверете адреса му и дали е пуснат.");
    EXPECT_THROW(Client.Get("http://127.0.0.1:1"), EHTTPNotSent);
    EXPECT_TRUE(FailureOf([&] { Client.Get("/path"); }).startsWith("Адресът на сървъра липсва"));
}

TEST(HTTPClient, AsksOnceWhoeverHangsUp)
{
    QByteArrayList Taken;
    THTTPServer Server(
        [&](const THTTPRequest& Request, QTcpSocket&) { Taken << Request.Verb + Request.Body; });
    THTTPClient Client;
    const std::function<void()> Requests[] = {[&] { Client.Post(Server.Address(), "order", "text/xml"); },
                                              [&] { Client.Put(Server.Address(), "", "text/xml"); },
                                              [&] { Client.Get(Server.Address()); }};
    for (const auto& Request : Requests)
        EXPECT_TRUE(FailureOf(Request).contains("прекъсна връзката"));
    QThread::msleep(100);
    EXPECT_EQ(Taken, (QByteArrayList{"POSTorder", "PUT", "GET"}));
}

TEST(HTTPClient, GivesUpWhoTricklesOrNeverEnds)
{
    THTTPServer Server([](const THTTPRequest&, QTcpSocket& Socket) {
        Socket.write("HTTP/1.1 200 OK\r\n\r\n");
        while (Socket.state() == QAbstractSocket::ConnectedState) {
            Socket.write("x");
            Socket.waitForReadyRead(20);
        }
    });
    THTTPClient Client;
    Client.TotalTimeout = 300;
    EXPECT_TRUE(FailureOf([&] { Client.Get(Server.Address()); }).contains("не отговори навреме"));
    Client.TotalTimeout = 0;
    Client.MostBytes = 5;
    EXPECT_TRUE(FailureOf([&] { Client.Get(Server.Address()); }).contains("прекалено голям"));
}

TEST(HTTPClient, WaitsForASlowAnswerThatKeepsComing)
{
    THTTPServer Server([](const THTTPRequest&, QTcpSocket& Socket) {
        Socket.write("HTTP/1.1 200 OK\r\nContent-Length: 5\r\n\r\n");
        for (int Count = 0; Count < 5; ++Count) {
            Socket.write("x");
            Socket.flush();
            QThread::msleep(150);
        }
    });
    THTTPClient Client;
    Client.ReadTimeout = 500;
    EXPECT_EQ(Client.Get(Server.Address()), "xxxxx");
}

TEST(HTTPClient, LogsInWhenAskedAndGivesUpAfterThreeRounds)
{
    int Requests = 0;
    THTTPServer Server([&](const THTTPRequest& Request, QTcpSocket& Socket) {
        ++Requests;
        if (Request.Header("Authorization") == "Basic " + QByteArray("site:парола").toBase64())
            Socket.write(THTTPServer::Reply("in"));
        else
            Socket.write(
                THTTPServer::Reply("", "401 Unauthorized", "WWW-Authenticate: Basic realm=\"x\"\r\n"));
    });
    const struct {
        QString Password;
        bool AtOnce;
        QString Answer;
        int Requests;
    } Cases[] = {{"парола", false, "in", 2},
                 {"парола", true, "in", 1},
                 {"друга", false, "HTTP/1.1 401 Unauthorized", 4}};
    for (const auto& Case : Cases) {
        Requests = 0;
        THTTPClient Client;
        Client.SetLogin("site", Case.Password, Case.AtOnce);
        QString Answer;
        const QString Failure =
            FailureOf([&] { Answer = Client.Post(Server.Address(), "<a/>", "text/xml"); });
        EXPECT_EQ(Answer.isEmpty() ? Failure.section('\r', 0, 0) : Answer, Case.Answer);
        EXPECT_EQ(Requests, Case.Requests) << Case.Password.toStdString() << Case.AtOnce;
    }
}

TEST(HTTPClient, WritesAFileOnlyWhenTheAnswerIsWhole)
{
    const QByteArray Large(3'000'000, 'x');
    THTTPServer Server([&](const THTTPRequest& Request, QTcpSocket& Socket) {
        if (Request.Path == "/whole")
            Socket.write(THTTPServer::Reply(Large));
        else if (Request.Path == "/missing")
            Socket.write(THTTPServer::Reply("<html>", "404 Not Found"));
        else
            Socket.write(THTTPServer::Reply(Large).left(2'000'000));
    });
    QTemporaryDir Folder;
    const QString File = Folder.filePath("list.zip");
    WriteFile(File, [](QIODevice& Old) { WriteAll(Old, "old"); });

    THTTPClient Client;
    EXPECT_THROW(Client.GetToFile(Server.Address() + "/missing", File), EHTTPStatus);
    EXPECT_REFUSAL(Client.GetToFile(Server.Address() + "/cut", File), "преди да отговори докрай");
    Client.OnProgress = [](qint64, qint64) { throw EAbort(); };
    EXPECT_THROW(Client.GetToFile(Server.Address() + "/whole", File), EAbort);
    EXPECT_EQ(ReadFile(File), "old");
    EXPECT_EQ(QDir(Folder.path()).entryList(QDir::Files), QStringList("list.zip"));

    qint64 Expected = 0;
    Client.OnProgress = [&](qint64, qint64 Total) { Expected = Total; };
    Client.GetToFile(Server.Address() + "/whole", File);
    EXPECT_EQ(ReadFile(File), Large);
    EXPECT_EQ(Expected, Large.size());
}

TEST(HTTPClient, LetsTheProgramRunMeanwhileOnlyWhenAsked)
{
    THTTPServer Server([](const THTTPRequest&, QTcpSocket& Socket) {
        QThread::msleep(200);
        Socket.write(THTTPServer::Reply("ok"));
    });
    for (const auto& [WhileWaiting, Runs] :
         {std::pair(TWhileWaiting::Block, false), {TWhileWaiting::Repaint, true}}) {
        bool Ran = false;
        QTimer::singleShot(0, [&] { Ran = true; });
        THTTPClient Client;
        Client.WhileWaiting = WhileWaiting;
        EXPECT_EQ(Client.Get(Server.Address()), "ok");
        EXPECT_EQ(Ran, Runs);
        QCoreApplication::processEvents();
    }
}
