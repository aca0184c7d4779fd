#pragma once

#include "Src/nzok-reporting/file/ReportFile.h"

class TNZOKUpdateProcessForm;

// The monthly report from the claim to the file, with everything that the user is told on the way.

struct TFundReport {
    int ID = -1;           // of its FUND_REPORT, once it is written
    int Prescriptions = 0; // none: there was nothing to report
    TReportTotals Totals = {};
    QStringList LowPrices = {};
    QString FileName = {};    // empty after a mere check
    QString LogFileName = {}; // what was found, with its colours; empty when that is nothing
};

// Without a folder the claim is only checked. What is found fills the log, which the caller shows. A report
// that fails takes no number; OnWritten belongs to the same unit of work.
TFundReport MakeFundReport(const TReportHead& Head, const QString& Folder, TNZOKUpdateProcessForm& Log,
                           const std::function<void(const TFundReport&)>& OnWritten = {});
void TellOfFundReport(const TFundReport& Report); // its sums, and the prices that the fund will refuse

// The same with a log of its own, for half-months since June 2009. False when there was nothing to report.
bool ExportNZOKReportXML(const QString& TargetFolder, const QString& InvoiceNo, QDate InvoiceDate,
                         QDate First, QDate Last);

// The two text files of older half-months. The fund takes them only from its encrypting program.
bool ExportNZOKReportText(const QString& TargetFolder, const QString& InvoiceNo, QDate InvoiceDate,
                          QDate First, QDate Last, bool RunEncrypter = true);

// What both are written from.
struct TClaimToReport {
    TFundClaim Claim;
    QStringList LowPrices;
    QString LogText; // every remark, also those that the window doesn't show
};
// The user sees a window in which he can give up; remarks fill the log.
TClaimToReport ReadClaimToReport(QDate First, QDate Last, TNZOKUpdateProcessForm& Log);
// In the unit that draws the report's number: the period counts as reported. Answers the ID of its
// FUND_REPORT.
int NoteWrittenReport(const TReportHead& Head, const TFundClaim& Claim, const QString& FileName);
