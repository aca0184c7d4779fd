#pragma once

#include <QDateTime>

// A local date and time. The hour that the clocks skipped in spring (for some years that was midnight, so a
// birth date can fall on it) gives the hour after it, where Qt alone would give an invalid value.
inline QDateTime LocalDateTime(QDate Date, QTime Time = QTime(0, 0))
{
    const QDateTime Result(Date, Time);
    return Result.isValid() ? Result : QDateTime(Date, Time.addSecs(3600));
}
