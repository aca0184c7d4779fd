#pragma once

#include <QDate>
#include <QString>

// Report files that go to the fund by the tool server. RZOK_SERVICES holds how far the last one came, by the
// document of its period.

// Asks the user when the half-month's report was sent before,
// or may have been: from here, or by the gateway, too.
bool MaySendReport(QDate First, bool ByGatewayToo);

QDate PeriodOfReportFile(const QString& FileName); // the first day; invalid for other files
void SendReportFile(int DocumentID, const QString& FileName);
void ShowSentReport(int DocumentID); // shows what the fund says about the report

// Notes which report the fund has. It goes by the last one that it gets, until its notices tell what it pays.
// Prescriptions that came back before these notices are given back to the fund only when that report has
// them. The ID is that of a FUND_REPORT.
void NoteReportAtFund(int ReportID);
void NoteReportSending(int ReportID, bool IsUnderWay); // false: it surely didn't arrive
void NoteReportRefused(int ReportID);                  // the fund keeps the one that it had before, if any

// The last other report of the half-month that was sent and that the fund hasn't refused; 0 without any.
int ReportBesides(int ReportID);

// These do the same for a report that the user hands in himself. He is asked when he writes it into a folder.
// The first notice of a half-month tells that some file has arrived.
void AskWhetherReportIsHandedIn(QDate First);
void NoteAnsweredReport(QDate First);
