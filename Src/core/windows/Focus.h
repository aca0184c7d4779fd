#pragma once

#include <QWidget>

// Puts the focus into the control, unless that or something around it is hidden or switched off.
inline bool TrySetFocus(QWidget* Control)
{
    if (!Control || !Control->isVisibleTo(Control->window()) || !Control->isEnabled())
        return false;
    Control->setFocus();
    return true;
}
