#pragma once

#include <QDate>
#include <QStringList>

// What the pharmacy has dispensed for the fund in a
// half-month. FundReports.h tells whether that was reported.

int CountNZOKPrescriptionsInHalfMonth(QDate Day);
int CountReturnedPrescriptionsInHalfMonth(QDate Day); // the count above includes these

// Articles that were sold on those days, and whose packs have
// other units than the fund says. Each is a line "code name".
QStringList ListNZOKQuantityPerPackProblems(QDate First, QDate Last);

inline bool IsNZOKReport2016Period(QDate Day) // the report has had its present form since then
{
    return Day >= QDate(2016, 4, 1);
}
