#pragma once

#include <QDate>
#include <QVariant>

// Has the report been made for the period that ends on the day before? Called with the first day of a
// half-month, that is the half-month before it. One made long before the period's end was a trial.
bool IsNZOKHalfMonthReportDone(QDate Day, QDate& PeriodStart, QDate& PeriodEnd, QVariant& InvoiceNo);
bool IsNZOKHalfMonthReportDoneFor(QDate Day, QDate& PeriodStart, QDate& PeriodEnd);

// Has the fund been told of this prescription? A report that still lies here can be made again without it.
bool IsReportedToFund(int SaleID);
bool IsInFundReport(int SaleID); // in any that was made: that file may still go to the fund as it is

// The document that was issued to the fund for this prescription's half-month; 0 without one.
qint64 FundDocumentNoOf(int SaleID);
// Has the fund told what it pays for a half-month?
bool IsAnsweredByFund(QDate First, QDate Last);

// The numbers of the prescriptions that were entered after the report which the fund has; empty without any.
QString UnreportedPrescriptionNos(QDate First, QDate Last);
QString ReturnedAfterReport(QDate First, QDate Last); // and of those that came back since
