#pragma once

#include <QDate>
#include <QString>

// The Bulgarian personal number (EGN): YYMMDD, a serial whose last digit tells
// the sex, and a check digit. The month carries the century: 20 more for 1800
// to 1899, 40 more for 2000 to 2099. Only the first ten characters count.

bool IsValidEGN(const QString& EGN);

// These fail with EConvertError "Invalid EGN" for a number that isn't one, or whose month lacks the day.
QDate EGNToBirthDate(const QString& EGN);
int EGNAgeInYears(const QString& EGN, QDate Today = QDate::currentDate());
bool EGNMatchesSex(const QString& EGN, bool Male);
