#pragma once

#include <QDate>

// Whole months between two dates, in either order: 15 January to 14 March is one.
int MonthsBetweenDates(QDate A, QDate B);
