#pragma once

#include <QDateTime>

// Whole months between two dates, in either order: 15 January to 14 March is one.
int MonthsBetweenDates(QDate A, QDate B);

// A local date and time. The hour that the clocks skipped in spring (for some years that was midnight, so a
// birth date can fall on it) gives the hour after it, where Qt alone would give an invalid value.
QDateTime LocalDateTime(QDate Date, QTime Time = QTime(0, 0));
