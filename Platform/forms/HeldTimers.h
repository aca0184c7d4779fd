#pragma once

#include <QHash>
#include <QObject>
#include <QPointer>

#include <functional>

// While this lives, windows may repaint but no timer fires and nothing given to CallSoon runs; what came due
// follows right afterwards. For work that must not be entered by other work.
class THeldTimers : public QObject {
public:
    THeldTimers();
    ~THeldTimers() override;

    static bool AreAnyHeld();

private:
    friend void CallSoon(QObject* Context, const std::function<void()>& Work);

    bool eventFilter(QObject* Receiver, QEvent* Event) override;

    THeldTimers* const FOuter;
    QHash<int, QPointer<QObject>> FDue; // by the timers' numbers
    QList<std::pair<QPointer<QObject>, std::function<void()>>> FCalls;
};

// Has the main thread do the work when it is back at its events, unless the context has gone by then. Any
// thread may ask.
void CallSoon(QObject* Context, const std::function<void()>& Work);
