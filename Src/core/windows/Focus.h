#pragma once

#include <QWidget>

// Puts the focus there, unless the control or something around it is hidden or switched off.
inline bool TrySetFocus(QWidget* Control)
{
    if (!Control || !Control->isVisibleTo(Control->window()) || !Control->isEnabled())
        return false;
    Control->setFocus();
    return true;
}
