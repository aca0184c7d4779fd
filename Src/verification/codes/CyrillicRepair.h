#pragma once

#include "Platform/system/Keyboard.h"

#include <QString>

// For codes whose keys were not seen (ScannerKeys.h) and that came through a Bulgarian layout: the characters
// that the scanner meant. The settings say whether the active layout counts, or the letters' sound alone.
QString RepairCyrillicText(const QString& Text);

// What the keys that typed the text give on a US keyboard.
QString RetypeInUSLayout(const QString& Text, TKeyboardLayout TypedIn);
