#pragma once

#include "Platform/http/HttpClient.h"

#include <QString>

class TXMLDocument;

// Sends requests to the local gateway, each with the user token, and tells whether the gateway accepted them.
// Nothing is raised: what went wrong comes back as a message, be it a broken connection, an HTTP status
// ("HTTP/1.1 404 ...") or the gateway's own refusal.
//
//     TUTSWSCommunicator Gateway;
//     Gateway.ServerURLPrefix = "http://127.0.0.1:8090";
//     QString Message;
//     TXMLDocument Reply;
//     if (!Gateway.PostXML("/bgmvo", Command, Message, Reply))
//         ShowError(Message);
class TUTSWSCommunicator {
public:
    QString Password;
    QString UserName;
    QString APICode;
    QString ServerURLPrefix; // stands before every path
    int ReadTimeout = 0;     // ms; 0 waits as long as the connection lives
    TWhileWaiting WhileWaiting = TWhileWaiting::Block;
    std::function<void()> OnWaiting; // many times a second; what it raises ends the request

    // These succeed when the gateway's error code is OK. The reply's text is given also when it isn't.
    bool GetWithCheck(const QString& Path, QString& Message, QString& Reply) const;
    bool PostWithCheck(const QString& Path, const QByteArray& Body, QString& Message, QString& Reply) const;
    bool PostXML(const QString& Path, const TXMLDocument& Document, QString& Message,
                 TXMLDocument& Reply) const;

    // These succeed when the request does, whatever the reply says.
    bool PostRaw(const QString& Path, const QByteArray& Body, QString& Message, QString& Reply) const;
    bool PostXMLToFile(const QString& Path, const TXMLDocument& Document, QString& Message,
                       const QString& FileName) const;
    bool UploadFile(const QString& Path, const QString& FileName, QString& Message, QString& Reply) const;

    void AddSecurityHeaders(THTTPClient& Client) const;

private:
    THTTPClient SecureClient() const;
};

// Looks for the gateway's verdict in a reply's text. The message is the one given there, or else the error
// code.
bool CheckWSResponseText(const QString& Reply, QString& Message);
