#pragma once

#include "Platform/system/Keyboard.h"

#include <QString>

// Answers the characters that the scanner meant when its code came through a
// Bulgarian layout and the keys were not seen (ScannerKeys.h). The settings
// say whether the active layout counts, or the letters' sound alone.
QString RepairCyrillicText(const QString& Text);

// What the keys that typed the text give on a US keyboard.
QString RetypeInUSLayout(const QString& Text, TKeyboardLayout TypedIn);
