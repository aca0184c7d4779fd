#include "Src/shared-ui/forms/ComingBack.h"

#include "Platform/forms/HeldTimers.h"

#include <QApplication>
#include <QEvent>
#include <QWidget>

namespace {

class TComingBack : public QObject {
public:
    TComingBack(QWidget& Window, std::function<void()> Work) : QObject(&Window), FWork(std::move(Work))
    {
        Window.installEventFilter(this);
    }

private:
    bool eventFilter(QObject*, QEvent* Event) override
    {
        if (Event->type() == QEvent::WindowActivate)
            CallWhenFree(this, FWork);
        return false;
    }

    const std::function<void()> FWork;
};

} // namespace

void CallWhenFree(QObject* Context, const std::function<void()>& Work)
{
    CallSoon(Context, [Work] {
        if (!QApplication::activeModalWidget())
            Work();
    });
}

void OnComingBack(QWidget& Window, std::function<void()> Work)
{
    new TComingBack(Window, std::move(Work));
}
