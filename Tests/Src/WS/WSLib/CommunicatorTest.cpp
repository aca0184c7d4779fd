#include "Platform/files/Files.h"
#include "Platform/xml/XMLDocument.h"
#include "Src/WS/WSLib/UserToken.h"
#include "Src/WS/WSLib/UTSWSCommunicator.h"
#include "Tests/Peers/http/UserTokenGuard.h"

#include <QTemporaryDir>

#include <gtest/gtest.h>

namespace {

// A gateway that lets in only who has a good token, and then answers with what the path asks for.
class Communicator : public testing::Test {
protected:
    Communicator()
    {
        Gateway.UserName = "apteka";
        Gateway.Password = "Парола";
        Gateway.APICode = "1";
        Gateway.ServerURLPrefix = Server.Address();
    }

    void Answer(const THTTPRequest& Request, QTcpSocket& Socket)
    {
        Last = Request;
        if (Request.Path != "/upldfl" && !Guard.Accepts(Request))
            Socket.write(THTTPServer::Reply("", "401 Unauthorized"));
        else if (Request.Path == "/refuse")
            Socket.write(
                THTTPServer::Reply("<r><error_code>E1</error_code><message>Няма такъв</message></r>"));
        else if (Request.Path == "/code")
            Socket.write(THTTPServer::Reply("<r><error_code>E1</error_code></r>"));
        else if (Request.Path == "/broken")
            Socket.write(THTTPServer::Reply("<r><error_code>OK</error_code>"));
        else if (Request.Path == "/json")
            Socket.write(THTTPServer::Reply("{}"));
        else if (Request.Path == "/missing")
            Socket.write(THTTPServer::Reply("", "404 Not Found"));
        else
            Socket.write(THTTPServer::Reply("<r><ERROR_CODE>ok</ERROR_CODE><v>да</v></r>"));
    }

    TUserTokenGuard Guard{"apteka", "\xCF\xE0\xF0\xEE\xEB\xE0"};
    THTTPRequest Last;
    THTTPServer Server{[this](const THTTPRequest& Request, QTcpSocket& Socket) { Answer(Request, Socket); }};
    TUTSWSCommunicator Gateway;
    QString Message = "old", Reply = "old";
};

} // namespace

TEST(UserToken, DigestIsTheAgreedOne)
{
    // printf %s 1abcdefghij0123452024-03-05T14:07:09ZD41D8CD98F00B204E9800998ECF8427E | openssl sha1 -binary
    // | base64
    EXPECT_EQ(MakeWSSEPasswordDigest("", "1", "abcdefghij012345", "2024-03-05T14:07:09Z"),
              "QYdz6cVb9A943CxAcV6Jy3/ddmA=");
}

TEST_F(Communicator, ProvesWhoItIsWithEveryRequest)
{
    TXMLDocument Command("command"), Answer;
    ASSERT_TRUE(Gateway.PostXML("/bgmvo", Command, Message, Answer)) << Message.toStdString();
    EXPECT_EQ(Answer.Root()->ChildNodes().back().Text(), "да");
    EXPECT_EQ(Last.Body, Command.ToBytes());
    EXPECT_EQ(Last.Header("Content-Type"), "application/xml");
    EXPECT_TRUE(Gateway.GetWithCheck("/list", Message, Reply));
    EXPECT_EQ(Message, "ok");
    EXPECT_TRUE(Reply.contains("<v>да</v>"));

    Gateway.Password = "парола";
    EXPECT_FALSE(Gateway.GetWithCheck("/list", Message, Reply));
    EXPECT_EQ(Message, "HTTP/1.1 401 Unauthorized");
    EXPECT_EQ(Reply, "");
}

TEST_F(Communicator, SaysWhyARequestFailed)
{
    for (const auto& [Path, Reason] : {std::pair("/refuse", "Няма такъв"),
                                       {"/code", "E1"},
                                       {"/json", ""},
                                       {"/missing", "HTTP/1.1 404 Not Found"}}) {
        EXPECT_FALSE(Gateway.PostWithCheck(Path, "<a/>", Message, Reply)) << Path;
        EXPECT_EQ(Message, Reason);
    }
    EXPECT_TRUE(Gateway.PostRaw("/json", "{}", Message, Reply));
    EXPECT_EQ(Reply, "{}");

    TXMLDocument Answer("old");
    EXPECT_FALSE(Gateway.PostXML("/broken", TXMLDocument("a"), Message, Answer));
    EXPECT_TRUE(Message.contains("XML"));
    EXPECT_FALSE(Answer.Root());

    Gateway.ServerURLPrefix = "http://127.0.0.1:1";
    EXPECT_FALSE(Gateway.PostRaw("/json", "{}", Message, Reply));
    EXPECT_TRUE(Message.contains("не приема връзка"));
}

TEST_F(Communicator, SendsAndFetchesFiles)
{
    QTemporaryDir Folder;
    const QString File = Folder.filePath("отчет.xml");
    ASSERT_TRUE(Gateway.PostXMLToFile("/nhisCLData", TXMLDocument("a"), Message, File));
    EXPECT_TRUE(ReadFile(File).startsWith("<r>"));

    ASSERT_TRUE(Gateway.UploadFile("/upldfl", File, Message, Reply));
    EXPECT_EQ(Last.Header("X-WSSE") + Last.Header("Authorization"), "");
    EXPECT_EQ(Last.Header("Accept"), "application/xml");
    const QByteArray Boundary = "--" + Last.Header("Content-Type").split('=').last();
    EXPECT_EQ(Last.Body, Boundary +
                             "\r\nContent-Disposition: form-data; name=\"file\"; filename=\"отчет.xml\"\r\n"
                             "Content-Type: multipart/form-data\r\n\r\n" +
                             ReadFile(File) + "\r\n" + Boundary + "--\r\n");
    EXPECT_FALSE(Gateway.UploadFile("/upldfl", Folder.filePath("none"), Message, Reply));
    EXPECT_TRUE(Message.contains("none"));
}
