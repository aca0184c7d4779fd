#pragma once

#include "Platform/xml/XMLDocument.h"
#include "Src/WS/gateway/GatewayOptions.h"

// The gateway could not be reached, or it or the service behind it has refused. Every call of this folder
// waits for its answer and raises this; none tries twice.
class EGateway : public EError {
public:
    explicit EGateway(const QString& Message, int HTTPStatus = 0, bool MayBeDone = true)
        : EError(Message), HTTPStatus(HTTPStatus), FMayBeDone(MayBeDone)
    {}

    bool MayBeDone() const override { return FMayBeDone; }

    const int HTTPStatus; // where the gateway itself didn't serve the request: 404

private:
    const bool FMayBeDone;
};

// The answer came and says no, so that nothing was done.
class EGatewayRefusal : public EGateway {
public:
    explicit EGatewayRefusal(const QString& Message) : EGateway(Message, 0, false) {}
};

// The whole reply, once its envelope has said OK.
TXMLDocument OpenTVNConnectEnvelope(const QByteArray& Answer);
TXMLDocument GetTVNConnectXML(const TServiceClient& Gateway, const QString& Service);
TXMLDocument PostTVNConnectXML(const TServiceClient& Gateway, const QString& Service,
                               const TXMLDocument& Request);

// Makes a request whose answer has no envelope.
QByteArray AskGateway(const std::function<QByteArray()>& Request);

// The document that a reply carries as a text; without a root when there is none that can be read.
TXMLDocument GetTVNConnectXMLData(const TXMLDocument& Reply);

// The revenue agency's check of insurance; the reply as it came.
QString SendTVNConnectNRACheck(const QByteArray& Request);

struct TUploadedFile {
    QString Path; // on the gateway's computer
    qint64 Length;
};
TUploadedFile UploadFileToTVNConnect(const QString& LocalFile, TGateway Which = TGateway::Shared);

QString SendEHubCommand(const QByteArray& Json);
