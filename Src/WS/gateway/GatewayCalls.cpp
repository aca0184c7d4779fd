#include "Src/WS/gateway/GatewayCalls.h"

#include "Src/WS/gateway/ServiceWait.h"
#include "Src/WS/WSLib/XMLNodes.h"

#include <QJsonDocument>

namespace {

const QString BadStructure = "Невалидна структура на XML-отговора!";

[[noreturn]] void Refuse(const QString& Message)
{
    if (Message.trimmed() == "401")
        throw EGateway("Некоректни данни за потребител/парола! (401)");
    throw EGateway(Message.isEmpty() ? BadStructure : Message);
}

TXMLDocument ParsedOrEmpty(const QString& Text)
{
    try {
        return TXMLDocument::FromText(Text);
    } catch (const EXMLError&) {
        return {};
    }
}

TXMLDocument OpenEnvelope(bool Succeeded, const QString& Message, const QString& Text)
{
    if (!Succeeded)
        Refuse(Message);
    TXMLDocument Reply = ParsedOrEmpty(Text);
    const TXMLNode* Info = XMLFindChildNode("response_info", Reply.Root());
    const QString Code = XMLGetChildText("error_code", Info);
    if (Code.compare("OK", Qt::CaseInsensitive) != 0)
        Refuse(XMLGetChildText("message", Info).isEmpty() ? Code : XMLGetChildText("message", Info));
    return Reply;
}

} // namespace

TXMLDocument GetTVNConnectXML(const TUTSWSCommunicator& Gateway, const QString& Path)
{
    QString Message, Text;
    const bool Succeeded = Gateway.GetWithCheck(Path, Message, Text);
    return OpenEnvelope(Succeeded, Message, Text);
}

TXMLDocument PostTVNConnectXML(const TUTSWSCommunicator& Gateway, const QString& Path,
                               const TXMLDocument& Request)
{
    QString Message, Text;
    const bool Succeeded = Gateway.PostWithCheck(Path, Request.ToBytes(), Message, Text);
    return OpenEnvelope(Succeeded, Message, Text);
}

TXMLDocument GetTVNConnectXMLData(const TXMLDocument& Reply)
{
    return ParsedOrEmpty(XMLGetChildText("xml_data", Reply.Root()).trimmed());
}

QString SendTVNConnectNRACheck(const QByteArray& Request)
{
    QString Message, Reply;
    if (!TServiceWait("Връзка с НАП...").Gateway().PostRaw("/nracheck", Request, Message, Reply))
        Refuse(Message);
    return Reply;
}

TUploadedFile UploadFileToTVNConnect(const QString& LocalFile, TGateway Which)
{
    QString Message, Text;
    const bool Succeeded =
        CreateTVNConnectCommunicator(Which).UploadFile("/upldfl", LocalFile, Message, Text);
    const TXMLDocument Reply = OpenEnvelope(Succeeded, Message, Text);
    bool IsNumber = false;
    const qint64 Length = XMLGetChildText("file_length", Reply.Root()).toLongLong(&IsNumber);
    if (!IsNumber)
        Refuse(BadStructure);
    return {XMLGetChildText("file_path", Reply.Root()), Length};
}

QString SendEHubCommand(const QByteArray& Json)
{
    // An answer in JSON has no envelope.
    QString Message, Reply;
    if (!TServiceWait("Връзка с хъба за е-рецепти...")
             .Gateway()
             .PostWithCheck("/ehubcmdV1", Json, Message, Reply) &&
        (!Message.isEmpty() || QJsonDocument::fromJson(Reply.toUtf8()).isNull()))
        Refuse(Message);
    return Reply;
}
