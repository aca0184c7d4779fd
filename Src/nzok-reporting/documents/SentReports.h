#pragma once

#include <QDate>
#include <QString>

// Report files that go to the fund without the gateway. Those that go by the tool server have a row in
// RZOK_SERVICES, by the document of their period, which holds how far the last one came.

// Asks the user when the half-month's report was sent before,
// or may have been: from here, or by the gateway, too.
bool MaySendReport(QDate First, bool ByGatewayToo);

QDate PeriodOfReportFile(const QString& FileName); // the first day; invalid for other files
void SendReportFile(int DocumentID, const QString& FileName);
void ShowSentReport(int DocumentID); // shows what the fund says about the report

// For a report that the user has written into a folder: he may hand it in himself, and the fund has it then.
void AskWhetherReportIsHandedIn(QDate First);
