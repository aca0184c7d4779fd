#include "Src/core/windows/IdleQuestions.h"

#include "Platform/forms/Form.h"
#include "Platform/forms/Guard.h"

#include <QApplication>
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
    constexpr int Pause = 2000; // ms
    auto* Waiting = new QTimer(Owner);
    QObject::connect(Waiting, &QTimer::timeout, Waiting, [Waiting, Question] {
        if (IsAnyWindowOpen())
            return;
        Waiting->stop();
        Waiting->deleteLater();
        Guarded(Question);
    });
    Waiting->start(Pause);
}
