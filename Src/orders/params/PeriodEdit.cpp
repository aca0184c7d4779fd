#include "Src/orders/params/PeriodEdit.h"

static const QTime LastMinute(23, 59);

TPeriodEdit::TPeriodEdit()
{
    for (QTimeEdit* Time : {dtpStartTime, dtpEndTime})
        Time->setDisplayFormat("HH:mm");
    Lay({{"От:", dtpStartDate, dtpStartTime, "До:", dtpEndDate, dtpEndTime}});
    Show(Today());
}

TOrderPeriod TPeriodEdit::Period() const
{
    const QTime End = dtpEndTime->time();
    return {QDateTime(dtpStartDate->date(), dtpStartTime->time()),
            QDateTime(dtpEndDate->date(), End == LastMinute ? QTime(23, 59, 59, 999) : End)};
}

void TPeriodEdit::Show(const TOrderPeriod& Period)
{
    dtpStartDate->SetValue(Period.From.date().startOfDay());
    dtpStartTime->setTime(Period.From.time());
    dtpEndDate->SetValue(Period.To.date().startOfDay());
    // 00:00 stands for the whole day.
    dtpEndTime->setTime(Period.To.time() == QTime(0, 0) ? LastMinute : Period.To.time());
}
