#pragma once

#include <QDate>
#include <QString>

// Report files on their way to the fund by the tool server. How far the last one came stands in
// RZOK_SERVICES, by the document of its period.

// Asks where the half-month's report has been sent before, or may have been: from here, and by the gateway.
bool MaySendReport(QDate First, bool ByGatewayToo);

QDate PeriodOfReportFile(const QString& FileName); // the first day; none in another file
void SendReportFile(int DocumentID, const QString& FileName);
void ShowSentReport(int DocumentID); // what the fund says about it

// The fund goes by the last report that it gets. What came back is given back to it only if that names the
// prescription, or if its notices have already told what it pays.
void SettleReturns(QDate First, const QByteArray& Report);
// The same for a report that the user hands in himself, which has none of what came back until now.
void AskWhetherReportIsHandedIn(QDate First);
