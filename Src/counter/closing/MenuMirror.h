#pragma once

#include "Src/shared-ui/forms/MainMenuMirror.h"

// Shows at the action's button what may be needed of the main menu with a customer waiting: a sale's window
// covers the main one.
void ShowMenuMirror(QWidget& Window, const TAction& Action);
