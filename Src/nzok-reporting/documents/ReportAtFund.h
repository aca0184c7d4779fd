#pragma once

#include <QDate>
#include <QVariant>

// Which of a half-month's reports the fund has (FUND_REPORT.IS_AT_FUND), however they got there. It goes by the
// last one that it gets, until its first notice tells what it pays. Prescriptions that came back before that are
// given back to the fund only when its report has them. The ID is that of a FUND_REPORT.
void NoteReportAtFund(int ReportID);
void NoteReportSending(int ReportID, bool IsUnderWay); // false: it surely didn't arrive
void NoteReportRefused(int ReportID);                  // the fund keeps the one that it had before, if any

// The last other report of the half-month that was sent and that the fund hasn't refused; 0 without any.
int ReportBesides(int ReportID);

// The number of the electronic invoice for the half-month that the fund has; null without one. After another
// report it would be asked to pay the same prescriptions twice.
QVariant EInvoiceAtFund(QDate First, QDate Last);
QString HowMissingOnesArePaid(QDate First, QDate Last); // of prescriptions that the report lacks

// The first notice of the half-month has come: it tells that some report has arrived, known or not.
void NoteAnsweredReport(QDate First);
