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
