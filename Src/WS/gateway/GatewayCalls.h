#pragma once

#include "Platform/xml/XMLDocument.h"
#include "Src/WS/gateway/GatewayOptions.h"

// The gateway could not be reached, or it or the service behind it has refused. Every call of this folder
// waits for its answer and raises this; none tries twice.
class EGateway : public EError {
public:
    using EError::EError;
};

// The whole reply, once its envelope has said OK.
TXMLDocument GetTVNConnectXML(const TUTSWSCommunicator& Gateway, const QString& Path);
TXMLDocument PostTVNConnectXML(const TUTSWSCommunicator& Gateway, const QString& Path,
                               const TXMLDocument& Request);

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
