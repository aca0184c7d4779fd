#pragma once

#include <QHash>
#include <QObject>
#include <QPointer>

#include <functional>

// While this lives, windows may repaint but no timer fires and nothing given to CallSoon runs; what came due
// follows right afterwards. For work that must not be entered by other work.
class THeldTimers : public QObject {
public:
    // A window that opens meanwhile has an event loop of its own. Its timers are held, too, or go on.
    enum TWhere { InAllLoops, InThisLoop };
    explicit THeldTimers(TWhere Where = InAllLoops);
    ~THeldTimers() override;

    static bool AreAnyHeld(); // in a window that opened now

private:
    friend void CallSoon(QObject* Context, const std::function<void()>& Work);

    static THeldTimers* InLoop(int Level); // the innermost one that holds there

    bool eventFilter(QObject* Receiver, QEvent* Event) override;

    THeldTimers* const FOuter;
    const int FLoopLevel;               // -1: in all
    QHash<int, QPointer<QObject>> FDue; // by the timers' numbers
    QList<std::pair<QPointer<QObject>, std::function<void()>>> FCalls;
};

// Has the main thread do the work when it is back at its events, unless the context has gone by then. Any
// thread may ask.
void CallSoon(QObject* Context, const std::function<void()>& Work);
