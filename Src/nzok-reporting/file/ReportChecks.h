#pragma once

#include "Src/nzok-reporting/claim/FundClaim.h"

// A fault in a claim that the fund would refuse, or something that the pharmacy should know before it
// reports. Remarks don't stop the report.
struct TReportRemark {
    enum EKind { Note, Remark, Error }; // a note goes to the log file only
    EKind Kind;
    QString Text;
};

struct TReportFindings {
    QList<TReportRemark> Remarks;
    QStringList LowPrices; // medicines that the fund will storn for their price
};

TReportFindings CheckFundClaim(TTransaction& Transaction, const TFundClaim& Claim, QDate First, QDate Last);
