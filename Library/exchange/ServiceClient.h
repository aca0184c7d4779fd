#pragma once

#include "Library/exchange/UserToken.h"
#include "Platform/http/HttpClient.h"

#include <QStringList>

#include <optional>

// Asks one service of the web: the gateway, the chain, a distributor or a partner. What all its requests have
// in common is set once; a path is given in its segments, the last one empty where the service wants a slash
// at the end.
//
//     TServiceClient Store;
//     Store.Server = "http://10.0.0.1:8080/api";
//     Store.Token = {User, Password, "1"};
//     const auto Order = TXMLDocument::FromBytes(Store.Get({"order", OrderNo}));
//
// Each request goes out once and waits for its answer. It raises EHTTPStatus when the service answers with
// another status than success, else EError; whether the service has agreed stands in the answer. Cookies last
// as long as the client and its copies.
class TServiceClient : private THTTPClient {
public:
    TServiceClient();

    QString Server;                  // stands before every path
    std::optional<TUserToken> Token; // proves who asks, anew with each request

    using THTTPClient::AddHeader;
    using THTTPClient::MostBytes;
    using THTTPClient::ReadTimeout;
    using THTTPClient::SetLogin;
    using THTTPClient::TotalTimeout;
    using THTTPClient::WhileWaiting;

    std::function<void()> OnWaiting; // many times a second; what it raises ends the request

    QByteArray Get(const QStringList& Path) const;
    QByteArray Post(const QStringList& Path, const QByteArray& Body,
                    const QByteArray& ContentType = "application/xml") const;
    QByteArray Put(const QStringList& Path, const QByteArray& Body,
                   const QByteArray& ContentType = "application/xml") const;
    QByteArray PostForm(const QStringList& Path, const QList<std::pair<QString, QString>>& Fields) const;
    QByteArray PostFile(const QStringList& Path, const QByteArray& Field, const QString& FileName,
                        const QByteArray& PartType) const;

    // The answer becomes a file once it is whole.
    void PostToFile(const QStringList& Path, const QByteArray& Body, const QString& FileName) const;

private:
    QString AddressOf(const QStringList& Path) const;
    THTTPClient NewRequest() const;
};

// What an answer says of itself, be it a document or a few tags: an error code of OK is success. The message
// is the one given there, or else the error code.
bool CheckWSResponseText(const QString& Answer, QString& Message);

// Some services refuse with nothing but a code, or with nothing at all; a user needs a sentence.
QString RefusalInWords(const QString& Reason);
