#include "Src/WS/gateway/GatewayCalls.h"

#include "Library/exchange/XMLNodes.h"
#include "Src/WS/gateway/ServiceWait.h"

#include <QJsonDocument>

namespace {

const QString BadStructure = "Невалидна структура на XML-отговора!";

[[noreturn]] void Refuse(const QString& Message)
{
    if (Message.trimmed() == "401")
        throw EGatewayRefusal("Некоректни данни за потребител/парола! (401)");
    if (Message.isEmpty())
        throw EGateway(BadStructure);
    throw EGatewayRefusal(RefusalInWords(Message));
}

template <typename TText>
TXMLDocument ParsedOrEmpty(TXMLDocument (*Parse)(const TText&), const TText& Text)
{
    try {
        return Parse(Text);
    } catch (const EXMLError&) {
        return {};
    }
}

} // namespace

TXMLDocument OpenTVNConnectEnvelope(const QByteArray& Answer)
{
    QString Message;
    if (!CheckWSResponseText(TXMLDocument::Decode(Answer), Message))
        Refuse(Message);
    TXMLDocument Reply = ParsedOrEmpty(TXMLDocument::FromBytes, Answer);
    const TXMLNode* Info = XMLFindChildNode("response_info", Reply.Root());
    const QString Code = XMLGetChildText("error_code", Info);
    if (Code.compare("OK", Qt::CaseInsensitive) != 0)
        Refuse(XMLGetChildText("message", Info).isEmpty() ? Code : XMLGetChildText("message", Info));
    return Reply;
}

QByteArray AskGateway(const std::function<QByteArray()>& Request)
{
    try {
        return Request();
    } catch (const EAbort&) {
        throw;
    } catch (const EHTTPStatus& Error) {
        throw EGateway(Error.Message(), Error.Status, Error.MayBeDone());
    } catch (const EError& Error) {
        throw EGateway(Error.Message(), 0, Error.MayBeDone());
    }
}

TXMLDocument GetTVNConnectXML(const TServiceClient& Gateway, const QString& Service)
{
    return OpenTVNConnectEnvelope(AskGateway([&] { return Gateway.Get({Service}); }));
}

TXMLDocument PostTVNConnectXML(const TServiceClient& Gateway, const QString& Service,
                               const TXMLDocument& Request)
{
    return OpenTVNConnectEnvelope(AskGateway([&] { return Gateway.Post({Service}, Request.ToBytes()); }));
}

TXMLDocument GetTVNConnectXMLData(const TXMLDocument& Reply)
{
    return ParsedOrEmpty(TXMLDocument::FromText, XMLGetChildText("xml_data", Reply.Root()).trimmed());
}

QString SendTVNConnectNRACheck(const QByteArray& Request)
{
    TServiceWait Wait("Връзка с НАП...");
    return TXMLDocument::Decode(AskGateway([&] { return Wait.Gateway().Post({"nracheck"}, Request); }));
}

TUploadedFile UploadFileToTVNConnect(const QString& LocalFile, TGateway Which)
{
    TServiceWait Wait("Прехвърляне на файла към TVNConnect...");
    TServiceClient Gateway = Wait.Gateway(Which);
    Gateway.Token.reset(); // this request takes no login
    Gateway.AddHeader("Accept", "application/xml");
    Gateway.AddHeader("Accept-Charset", "utf-8");
    const TXMLDocument Reply = OpenTVNConnectEnvelope(
        AskGateway([&] { return Gateway.PostFile({"upldfl"}, "file", LocalFile, "multipart/form-data"); }));
    bool IsNumber = false;
    const qint64 Length = XMLGetChildText("file_length", Reply.Root()).toLongLong(&IsNumber);
    if (!IsNumber)
        Refuse(BadStructure);
    return {XMLGetChildText("file_path", Reply.Root()), Length};
}

QString SendEHubCommand(const QByteArray& Json)
{
    TServiceWait Wait("Връзка с хъба за е-рецепти...");
    const QString Reply =
        TXMLDocument::Decode(AskGateway([&] { return Wait.Gateway().Post({"ehubcmdV1"}, Json); }));
    // An answer in JSON has no envelope.
    QString Message;
    if (!CheckWSResponseText(Reply, Message) &&
        (!Message.isEmpty() || QJsonDocument::fromJson(Reply.toUtf8()).isNull()))
        Refuse(Message);
    return Reply;
}
