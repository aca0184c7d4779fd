#pragma once

class QWidget;

// Switches parts of a window on and off. A button switches its action, and with it every other button, menu
// item and shortcut of the same action.
void SetControlEnabled(QWidget& Control, bool Enabled);
void SetChildControlsEnabled(QWidget& Container, bool Enabled); // all inside it, at any depth
void SetControlsEnabled(QWidget& Control, bool Enabled);        // both
