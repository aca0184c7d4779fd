#pragma once

#include "Src/shared-ui/forms/ScanWatch.h"

class QLineEdit;

// Lets the edit take the codes of packs from a scanner. The separator, however the scanner presses it, shows
// as its substitute. As soon as the keys pressed spell a GS1 product code, the edit holds what they give on a
// US keyboard, whatever the layout and Caps Lock make of them, and none of them sets off a shortcut. Anything
// else is typed as ever.
void CaptureGS1ScannerKeys(QLineEdit& Edit);

// The code of a pack in keys that no edit has taken.
QString ReadGS1ScannerKeys(const TKeyPresses& Keys);

// Where the settings ask for it: the US layout while a window waits for a scan, then the one from before.
void SwitchToUSLayoutForScan();
void RestoreKeyboardLayoutAfterScan();
