#include "Library/exchange/ServiceClient.h"
#include "Platform/files/Files.h"
#include "Platform/xml/XMLDocument.h"
#include "Tests/Peers/http/UserTokenGuard.h"

#include <QTemporaryDir>

#include <gtest/gtest.h>

namespace {

// A service that lets in only callers with a good token, and recognises them afterwards by a cookie.
class ServiceClient : public testing::Test {
protected:
    ServiceClient()
    {
        Client.Server = Server.Address() + "/api/";
        Client.Token = {"apteka", "Парола", "1"};
    }

    void Answer(const THTTPRequest& Request, QTcpSocket& Socket)
    {
        Last = Request;
        Socket.write(Guard.Accepts(Request)
                         ? THTTPServer::Reply("<v>да</v>", "200 OK", "Set-Cookie: session=7; Path=/\r\n")
                         : THTTPServer::Reply("", "401 Unauthorized"));
    }

    TUserTokenGuard Guard{"apteka", "\xCF\xE0\xF0\xEE\xEB\xE0"};
    THTTPRequest Last;
    THTTPServer Server{[this](const THTTPRequest& Request, QTcpSocket& Socket) { Answer(Request, Socket); }};
    TServiceClient Client;
};

} // namespace

TEST(UserToken, DigestIsTheAgreedOne)
{
    // The expected value comes from:
    // printf %s 1abcdefghij0123452024-03-05T14:07:09ZD41D8CD98F00B204E9800998ECF8427E
    // | openssl sha1 -binary | base64
    EXPECT_EQ(MakeWSSEPasswordDigest("", "1", "abcdefghij012345", "2024-03-05T14:07:09Z"),
              "QYdz6cVb9A943CxAcV6Jy3/ddmA=");
}

TEST_F(ServiceClient, ProvesWhoItIsWithEveryRequest)
{
    EXPECT_EQ(Client.Post({"order", "№ 1/2", ""}, "<a/>"), "<v>да</v>");
    EXPECT_EQ(Last.Path, "/api/order/%E2%84%96%201%2F2/");
    EXPECT_EQ(Last.Header("Content-Type") + Last.Body, "application/xml<a/>");
    EXPECT_EQ(Last.Header("Cookie"), "");
    TServiceClient Copy = Client;
    EXPECT_EQ(Copy.Get({"list"}), "<v>да</v>");
    EXPECT_EQ(Last.Header("Content-Type") + Last.Header("Cookie"), "text/plainsession=7");

    Client.Token->Password = "парола";
    try {
        Client.Get({"list"});
        FAIL() << "let in";
    } catch (const EHTTPStatus& Error) {
        EXPECT_EQ(Error.Status, 401);
    }
    Client.OnWaiting = [] { throw EAbort(); };
    EXPECT_THROW(Client.Get({"list"}), EAbort);
}

TEST_F(ServiceClient, SendsAndFetchesFiles)
{
    QTemporaryDir Folder;
    const QString File = Folder.filePath("отчет.xml");
    Client.PostToFile({"nomenclature"}, "<a/>", File);
    EXPECT_EQ(ReadFile(File), "<v>да</v>");

    Client.PostFile({"upload"}, "file", File, "multipart/form-data");
    const QByteArray Boundary = "--" + Last.Header("Content-Type").split('=').last();
    EXPECT_EQ(Last.Body, Boundary +
                             "\r\nContent-Disposition: form-data; name=\"file\"; filename=\"отчет.xml\"\r\n"
                             "Content-Type: multipart/form-data\r\n\r\n" +
                             ReadFile(File) + "\r\n" + Boundary + "--\r\n");
    EXPECT_REFUSAL(Client.PostFile({"upload"}, "file", Folder.filePath("none"), "text/xml"),
                   "не може да бъде прочетен");
}

TEST(ServiceVerdict, IsReadFromAnyAnswer)
{
    const struct {
        const char* Answer;
        bool IsOK;
        const char* Message;
    } Cases[] = {{"<r><ERROR_CODE>ok</ERROR_CODE><v/></r>", true, "ok"},
                 {"<r><error_code>E1</error_code><message>Няма &quot;А&amp;Б&quot;</message></r>", false,
                  "Няма \"А&Б\""},
                 {"<error_code>E1</error_code>", false, "E1"},
                 {"{}", false, ""}};
    for (const auto& Case : Cases) {
        QString Message = "old";
        EXPECT_EQ(CheckWSResponseText(Case.Answer, Message), Case.IsOK) << Case.Answer;
        EXPECT_EQ(Message, Case.Message);
    }
}
