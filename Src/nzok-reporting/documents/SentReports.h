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

// The fund goes by the last report that it gets, until its notices tell what it pays. What came back before
// them is given back to it only where that report has it. All take the ID of a FUND_REPORT.
void NoteReportAtFund(int ReportID);
void NoteReportSending(int ReportID, bool IsUnderWay); // false: it surely didn't arrive
void NoteReportRefused(int ReportID);                  // the fund doesn't take this file at all

// The same for one that the user hands in himself: he is asked when he writes it into a folder, and the first
// notice of a half-month says that some file of it has arrived.
void AskWhetherReportIsHandedIn(QDate First);
void NoteAnsweredReport(QDate First);
