#include "Src/WS/WSLib/UTSWSCommunicator.h"

#include "Platform/xml/XMLDocument.h"
#include "Src/WS/WSLib/UserToken.h"
#include "Src/WS/WSLib/XMLText.h"

namespace {

// Runs a request; an error becomes the message.
template <typename TRequest>
bool Try(QString& Message, TRequest Request)
{
    Message.clear();
    try {
        Request();
        return true;
    } catch (const EError& Error) {
        Message = Error.Message();
        return false;
    }
}

} // namespace

bool TUTSWSCommunicator::GetWithCheck(const QString& Path, QString& Message, QString& Reply) const
{
    Reply.clear();
    return Try(Message,
               [&] {
                   THTTPClient Client = SecureClient();
                   Client.AddHeader("Content-Type", "text/plain");
                   Reply = Client.Get(ServerURLPrefix + Path);
               }) &&
           CheckWSResponseText(Reply, Message);
}

bool TUTSWSCommunicator::PostWithCheck(const QString& Path, const QByteArray& Body, QString& Message,
                                       QString& Reply) const
{
    return PostRaw(Path, Body, Message, Reply) && CheckWSResponseText(Reply, Message);
}

bool TUTSWSCommunicator::PostXML(const QString& Path, const TXMLDocument& Document, QString& Message,
                                 TXMLDocument& Reply) const
{
    Reply = {};
    QString Text;
    return PostWithCheck(Path, Document.ToBytes(), Message, Text) &&
           Try(Message, [&] { Reply = TXMLDocument::FromText(Text); });
}

bool TUTSWSCommunicator::PostRaw(const QString& Path, const QByteArray& Body, QString& Message,
                                 QString& Reply) const
{
    Reply.clear();
    return Try(Message,
               [&] { Reply = SecureClient().Post(ServerURLPrefix + Path, Body, "application/xml"); });
}

bool TUTSWSCommunicator::PostXMLToFile(const QString& Path, const TXMLDocument& Document, QString& Message,
                                       const QString& FileName) const
{
    return Try(Message, [&] {
        SecureClient().PostToFile(ServerURLPrefix + Path, Document.ToBytes(), "application/xml", FileName);
    });
}

bool TUTSWSCommunicator::UploadFile(const QString& Path, const QString& FileName, QString& Message,
                                    QString& Reply) const
{
    Reply.clear();
    return Try(Message, [&] {
        THTTPClient Client;
        Client.WhileWaiting = WhileWaiting;
        Client.AddHeader("Accept", "application/xml");
        Client.AddHeader("Accept-Charset", "utf-8");
        Reply = Client.PostFile(ServerURLPrefix + Path, "file", FileName, "multipart/form-data");
    });
}

void TUTSWSCommunicator::AddSecurityHeaders(THTTPClient& Client) const
{
    TUserToken{UserName, Password, APICode}.AddTo(Client);
}

THTTPClient TUTSWSCommunicator::SecureClient() const
{
    THTTPClient Client;
    Client.ReadTimeout = ReadTimeout;
    Client.WhileWaiting = WhileWaiting;
    AddSecurityHeaders(Client);
    if (OnWaiting)
        Client.OnProgress = [Waiting = OnWaiting](qint64, qint64) { Waiting(); };
    return Client;
}

bool CheckWSResponseText(const QString& Reply, QString& Message)
{
    const QString Code = GetXMLTagText(Reply, "error_code");
    Message = GetXMLTagText(Reply, "message");
    if (Message.isEmpty())
        Message = Code;
    return Code.compare("OK", Qt::CaseInsensitive) == 0;
}
