#pragma once

#include "Src/nzok-reporting/file/ReportFile.h"

class TNZOKUpdateProcessForm;

// Making the monthly report from the claim to the file, with everything that the user is told on the way.

struct TFundReport {
    int ID = -1;           // the ID of its FUND_REPORT, once the file is written
    int Prescriptions = 0; // 0 when there was nothing to report
    TReportTotals Totals = {};
    QStringList LowPrices = {};
    QString FileName = {};    // empty after a mere check
    QString LogFileName = {}; // the remarks with their colours; empty when there are none
};

// Makes a report, or only checks the claim when there is no folder. Remarks fill the log, which the caller
// shows. A report that fails takes no number. OnWritten is called inside the same unit of work.
TFundReport MakeFundReport(const TReportHead& Head, const QString& Folder, TNZOKUpdateProcessForm& Log,
                           const std::function<void(const TFundReport&)>& OnWritten = {});
void TellOfFundReport(const TFundReport& Report); // tells the sums, and the prices that the fund will refuse

// Makes a report with a log of its own, for half-months
// since June 2009. False when there was nothing to report.
bool ExportNZOKReportXML(const QString& TargetFolder, const QString& InvoiceNo, QDate InvoiceDate,
                         QDate First, QDate Last);

// The two text files of older half-months. The fund takes them only from its encrypting program.
bool ExportNZOKReportText(const QString& TargetFolder, const QString& InvoiceNo, QDate InvoiceDate,
                          QDate First, QDate Last, bool RunEncrypter = true);

// What both kinds of file are written from.
struct TClaimToReport {
    TFundClaim Claim;
    QStringList LowPrices;
    QString LogText; // every remark, also those that the window doesn't show
};
// Shows a window in which the user can give up. Remarks fill the log.
TClaimToReport ReadClaimToReport(QDate First, QDate Last, TNZOKUpdateProcessForm& Log);
// Notes that the period is reported. Call it in the unit that
// draws the report's number. Answers the ID of the FUND_REPORT.
int NoteWrittenReport(const TReportHead& Head, const TFundClaim& Claim, const QString& FileName);
