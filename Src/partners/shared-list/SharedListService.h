#pragma once

#include <QByteArray>
#include <QStringList>

// The service that keeps one list of products for pharmacies and suppliers (UPL). Each call is one request;
// it shows after a moment what is waited for, and raises when the service can't be reached or refuses.

// Whatever a list has got since that version; an empty one asks for all of it.
QString AskForSharedList(const QString& Path, const QString& Version);

// A document of the pharmacy's own data, in elements one a line. A refusal stands behind that text.
void SendToSharedList(const QString& Path, const QStringList& Document, const QString& Refusal,
                      const QString& WaitText);

struct TProductRequest {
    int ArticleID;
    QString Name;
    int ProducerID;
    QString Remark;
};

// Asks for a product that the list lacks. Answers the number under which that is looked into; raises the
// service's reason when it refuses.
int RequestSharedProduct(const TProductRequest& Product);

// <name><id>7</id>...</name>
QString SharedListElement(const QString& Name, const QList<std::pair<const char*, QString>>& Values);
