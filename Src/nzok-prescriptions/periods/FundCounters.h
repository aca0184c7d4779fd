#pragma once

#include <QDate>
#include <QStringList>

// What the pharmacy has done for the fund in a half-month. FundReports.h tells whether it has reported that.

int CountNZOKPrescriptionsInHalfMonth(QDate Day);
int CountReturnedPrescriptionsInHalfMonth(QDate Day); // they are counted above, too

// "Code name" of what was sold on those days and has other units in a pack than the fund says.
QStringList ListNZOKQuantityPerPackProblems(QDate First, QDate Last);

inline bool IsNZOKReport2016Period(QDate Day) // the report has had its present form since then
{
    return Day >= QDate(2016, 4, 1);
}
