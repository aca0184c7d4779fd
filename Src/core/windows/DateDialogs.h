#pragma once

#include <QDate>
#include <QString>

// Small windows that ask for dates. True when the user confirmed; otherwise the dates stay as they were.
// Empty texts: "Изберете дата", "Дата :". A year of two digits lies at most so many years ahead.
bool SelectDate(const QString& Caption, const QString& Label, QDate& Date, int YearsAhead = 20);

bool SelectDatePeriod(QDate& Start, QDate& End, const QString& Caption = "Изберете период");
