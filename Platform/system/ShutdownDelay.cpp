#include "Platform/system/ShutdownDelay.h"

#ifdef Q_OS_WIN

#include <qt_windows.h>

TShutdownDelay::TShutdownDelay(const QWidget& Window, const QString& Reason) : FWindow(Window.winId())
{
    ShutdownBlockReasonCreate(reinterpret_cast<HWND>(FWindow), qUtf16Printable(Reason));
}

TShutdownDelay::~TShutdownDelay()
{
    ShutdownBlockReasonDestroy(reinterpret_cast<HWND>(FWindow));
}

#else

TShutdownDelay::TShutdownDelay(const QWidget&, const QString&) : FWindow(0) {}
TShutdownDelay::~TShutdownDelay() = default;

#endif
