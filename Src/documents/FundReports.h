#pragma once

#include <QDate>
#include <QVariant>

// Whether the report was made for the period that ends on the day before Day. For the first day of a
// half-month, that is the half-month before. A report that was made long before the period's end was a trial
// and doesn't count.
bool IsNZOKHalfMonthReportDone(QDate Day, QDate& PeriodStart, QDate& PeriodEnd, QVariant& InvoiceNo);
bool IsNZOKHalfMonthReportDoneFor(QDate Day, QDate& PeriodStart, QDate& PeriodEnd);

// Whether the fund has been told of this prescription. A report that hasn't left the pharmacy can be made
// again without it.
bool IsReportedToFund(int SaleID);
bool IsInFundReport(int SaleID); // it is in a report that was made, whose file may still go to the fund

// The number of the document that was issued to the fund
// for this prescription's half-month; 0 when there is none.
qint64 FundDocumentNoOf(int SaleID);
// Whether the fund has told what it pays for a half-month.
bool IsAnsweredByFund(QDate First, QDate Last);

// The numbers of prescriptions that were entered after the
// report which the fund has. Empty when there are none.
QString UnreportedPrescriptionNos(QDate First, QDate Last);
QString ReturnedAfterReport(QDate First, QDate Last); // and of those that came back since
