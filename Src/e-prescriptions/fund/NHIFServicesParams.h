#pragma once

#include "Platform/xml/XMLDocument.h"

#include <QDate>
#include <QList>

// Requests for the services of the fund's information system, which the gateway signs and forwards
// (Src/WS/gateway/FundCalls.h sends them), and the wrapper in which it signs for the health system.

// How the pharmacy names itself in a request: its own number, or that of the person who signs.
struct TPharmacyIdentifyInfo {
    QString IdentityType;
    QString IdentityValue;
};
TPharmacyIdentifyInfo GetPharmacyIdentifyInfo();

TXMLDocument BuildMonthNotificationsRequest(QDate From, QDate To); // both days belong to the period
TXMLDocument BuildMonthNotificationFileRequest(const QString& ClaimHash, const QString& NoticeHash);
TXMLDocument BuildClaimsFilesListRequest(const QString& FromDocumentNo);
TXMLDocument BuildUploadFileRequest(const QString& FileOnGateway, const QString& Purpose);
TXMLDocument BuildViewFileFullStatusRequest(const QString& FileID);
// Is signed with the user's own signature where he has one.
TXMLDocument BuildNhisCallRequest(const QString& Action, const QString& Payload);

// What a monthly notice of the fund says of the invoice that is due.
struct TMonthNotificationSummary {
    QString InvoiceTypeCode;
    QString Number;
    QString Sum;
};
TMonthNotificationSummary ReadMonthNotificationSummary(const TXMLDocument& Notice);
