#pragma once

#include "Platform/data/MemTable.h"
#include "Src/WS/gateway/GatewayCalls.h"

// The fund's information system. The caller builds the request, which says what is wanted and who signs.

// The fund's own answer; an error that it reports is raised.
TXMLDocument CallTVNConnectNhifServices(const TXMLDocument& Request, TGateway Which = TGateway::Shared);

// Most answers are tables. ReadTVNConnectTableCell reads
// the first row; a column that the table lacks is empty.
QString ReadTVNConnectTableCell(const TXMLDocument& Answer, const QString& Column);
QStringList ReadTVNConnectTableRow(const TXMLDocument& Answer, const QStringList& Columns);

// The month's notifications, or the files of claims: a text column for each of the fund's.
std::unique_ptr<TMemTable> GetNhifTable(const TXMLDocument& Request, TGateway Which = TGateway::Shared);

QByteArray GetNhifMonthNotificationFile(const TXMLDocument& Request, TGateway Which = TGateway::Shared);

// Answers the fund's number of the file.
QString RegisterNhifUploadedFile(const TXMLDocument& Request, TGateway Which = TGateway::Shared);

struct TNhifFileStatus {
    QString Report;
    QString StatusText;
    QString StatusCode;
};
inline const QString RefusedByFund = "7"; // the StatusCode of a file that the fund doesn't take
TNhifFileStatus GetNhifFileStatus(const TXMLDocument& Request, TGateway Which = TGateway::Shared);
