#include "Src/shared-ui/forms/Today.h"

#include "Src/core/ProgramClock.h"
#include "Src/core/windows/FormMessage.h"

#include <QTimer>

void OnNextDay(QWidget& Window, std::function<void()> Work)
{
    constexpr int Pause = 1000; // no longer than somebody who comes in the morning needs to open a window
    auto* Clock = new QTimer(&Window);
    Clock->callOnTimeout([&Window, Work = std::move(Work), Day = N18Date()]() mutable {
        if (!IsBehindAnother(Window) && std::exchange(Day, N18Date()) != N18Date())
            Work();
    });
    Clock->start(Pause);
}

void ShowToday(const QList<QDateTimeEdit*>& Fields)
{
    for (QDateTimeEdit* Field : Fields)
        Field->setDate(N18Date());
    OnNextDay(*Fields.first(), [Fields, Shown = N18Date()]() mutable {
        const QDate Before = std::exchange(Shown, N18Date());
        for (QDateTimeEdit* Field : Fields)
            if (Field->date() == Before)
                Field->setDate(Shown);
    });
}
