#include "Src/shared-ui/forms/Today.h"
#include "Src/core/ProgramClock.h"

#include <QScopedValueRollback>
#include <QTest>
#include <QTimer>

#include <gtest/gtest.h>

TEST(Today, GoesOnOvernightButAChosenDayStays)
{
    const QScopedValueRollback Clock(ProgramClock);
    const auto LiveOn = [](QDate Day) { ProgramClock = [Day] { return QDateTime(Day, QTime(8, 0)); }; };
    const QDate Monday(2024, 3, 4), Tuesday = Monday.addDays(1), Wednesday = Monday.addDays(2);
    LiveOn(Monday);
    QWidget Window;
    QDateTimeEdit PaidOn(&Window), Until(&Window);
    ShowToday({&PaidOn, &Until});
    EXPECT_EQ(PaidOn.date(), Monday);
    PaidOn.findChild<QTimer*>()->start(0);

    LiveOn(Tuesday);
    EXPECT_TRUE(QTest::qWaitFor([&] { return PaidOn.date() == Tuesday; }));
    Until.setDate(Monday);
    LiveOn(Wednesday);
    EXPECT_TRUE(QTest::qWaitFor([&] { return PaidOn.date() == Wednesday; }));
    EXPECT_EQ(Until.date(), Monday);
}
