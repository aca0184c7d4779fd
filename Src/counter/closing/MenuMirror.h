#pragma once

class QMenu;
class QWidget;
class TAction;

// A sale's window covers the main one. This brings up what of its menu may be needed with a customer waiting,
// at the button of the action.
void ShowMenuMirror(QWidget& Window, const TAction& Action);

// Under the button of the action, wherever the mouse is.
void PopUpAtButton(QMenu& Menu, const TAction& Action, const QWidget& Window);
