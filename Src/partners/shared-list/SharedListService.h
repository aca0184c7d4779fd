#pragma once

#include <QByteArray>
#include <QStringList>

// The service that keeps one list of products for pharmacies and suppliers (UPL). Each call is one request;
// it shows after a moment what is waited for, and raises when the service can't be reached or refuses.

// Asks for what the list has got since that version; an empty one asks for all of it.
QString AskForSharedList(const QString& Path, const QString& Version);

// Sends a document of the pharmacy's own data, each text of
// which is a line. Refusal stands before the service's reason.
void SendToSharedList(const QString& Path, const QStringList& Document, const QString& Refusal,
                      const QString& WaitText);

struct TProductRequest {
    int ArticleID;
    QString Name;
    int ProducerID;
    QString Remark;
};

// Asks for a product that the list lacks. Answers the number
// of the request; raises the service's reason when it refuses.
int RequestSharedProduct(const TProductRequest& Product);

// <name><id>7</id>...</name>
QString SharedListElement(const QString& Name, const QList<std::pair<const char*, QString>>& Values);
