#pragma once

#include <QObject>
#include <QPointer>

// While this lives, windows may repaint but no timer fires; those that came due do so right afterwards. For
// work that must not be entered by other work.
class THeldTimers : public QObject {
public:
    THeldTimers();
    ~THeldTimers() override;

private:
    bool eventFilter(QObject* Receiver, QEvent* Event) override;

    QHash<int, QPointer<QObject>> FDue; // by the timers' numbers
};
