#pragma once

#include <QApplication>
#include <QWidget>

#include <concepts>
#include <functional>

// Tells a control or a window of the focus that arrives anywhere in its window. The toolkit would go on
// telling it while it is being destroyed, which is just when the focus leaves it; this ends with its
// destructor, or with that of the form it stands on.
template <std::derived_from<QWidget> TListener>
void OnFocusMoved(TListener& Listener, std::function<void(QWidget* From, QWidget* To)> Handler)
{
    QWidget* Widget = &Listener;
    QObject::connect(qApp, &QApplication::focusChanged, Widget,
                     [Widget, Handler = std::move(Handler)](QWidget* From, QWidget* To) {
                         if (To && dynamic_cast<TListener*>(Widget) && To->window() == Widget->window())
                             Handler(From, To);
                     });
}
