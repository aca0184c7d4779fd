#include "Library/values/Dates.h"

int MonthsBetweenDates(QDate A, QDate B)
{
    const auto [Earlier, Later] = std::minmax(A, B);
    return (Later.year() - Earlier.year()) * 12 + Later.month() - Earlier.month() -
           (Later.day() < Earlier.day() ? 1 : 0);
}
