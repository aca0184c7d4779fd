#pragma once

#include "Src/shared-ui/forms/MainMenuMirror.h"

// A sale's window covers the main one. This brings up what of its menu may be needed with a customer waiting,
// at the button of the action.
void ShowMenuMirror(QWidget& Window, const TAction& Action);
