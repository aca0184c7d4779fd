#include "Src/core/windows/IdleQuestions.h"

#include "Platform/forms/Form.h"
#include "Platform/forms/Guard.h"

#include <QApplication>
#include <QScopedValueRollback>
#include <QTimer>

#include <algorithm>

static bool IsAnyWindowOpen()
{
    return std::ranges::any_of(QApplication::allWidgets(), [](const QWidget* Widget) {
        return Widget->isVisible() && qobject_cast<const TForm*>(Widget);
    });
}

void AskWhenIdle(QObject* Owner, const std::function<void()>& Question)
{
    constexpr int Pause = 2000;  // ms
    static bool IsAsking = false; // what the user agrees to may fetch a file for minutes, without a window
    auto* Waiting = new QTimer(Owner);
    QObject::connect(Waiting, &QTimer::timeout, Waiting, [Waiting, Question] {
        if (IsAsking || IsAnyWindowOpen())
            return;
        Waiting->stop();
        Waiting->deleteLater();
        const QScopedValueRollback Asking(IsAsking, true);
        Guarded(Question);
    });
    Waiting->start(Pause);
}
