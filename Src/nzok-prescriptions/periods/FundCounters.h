#pragma once

#include <QDateTime>
#include <QStringList>

// What the pharmacy has done for the fund in a half-month, and whether it has reported that.

int CountNZOKPrescriptionsInHalfMonth(QDate Day);

// "Code name" of what was sold on those days and has other units in a pack than the fund says.
QStringList ListNZOKQuantityPerPackProblems(QDate First, QDate Last);

inline bool IsNZOKReport2016Period(QDate Day) // the report has had its present form since then
{
    return Day >= QDate(2016, 4, 1);
}

// Has the report been made for the period that ends on the day before? Called with the first day of a
// half-month, that is the half-month before it. One made long before the period's end was a trial.
bool IsNZOKHalfMonthReportDone(QDate Day, QDate& PeriodStart, QDate& PeriodEnd, QVariant& InvoiceNo);
bool IsNZOKHalfMonthReportDoneFor(QDate Day, QDate& PeriodStart, QDate& PeriodEnd);
