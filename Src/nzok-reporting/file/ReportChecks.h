#pragma once

#include "Src/nzok-reporting/claim/FundClaim.h"

// What the fund would refuse, or the pharmacy would rather know, before a claim is reported. Nothing of it
// stops the report.
struct TReportRemark {
    enum EKind { Note, Remark, Error }; // a note goes to the log file only
    EKind Kind;
    QString Text;
};

struct TReportFindings {
    QList<TReportRemark> Remarks;
    QStringList LowPrices; // of medicines that the fund will storn
};

TReportFindings CheckFundClaim(TTransaction& Transaction, const TFundClaim& Claim, QDate First, QDate Last);
