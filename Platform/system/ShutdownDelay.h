#pragma once

#include <QWidget>

// For as long as this lives, the system waits with switching off, and shows the reason to its user. Only
// Windows does so; the window must be one of the program's own.
class TShutdownDelay {
public:
    TShutdownDelay(const QWidget& Window, const QString& Reason);
    ~TShutdownDelay();
    Q_DISABLE_COPY_MOVE(TShutdownDelay)

private:
    [[maybe_unused]] const WId FWindow;
};
