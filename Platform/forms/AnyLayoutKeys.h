#pragma once

class QKeyEvent;

// Shortcuts have Latin letters, menus and buttons Cyrillic ones, and the pharmacist switches between the
// layouts all day. A key that has set nothing off as it came is tried as what it is in the other layout. True
// when that has used it up.
bool UseKeyAsInOtherLayout(const QKeyEvent& Key);

// Alt and a letter would open a menu of the main window although the form in which the user works has a
// button with that letter. Such a key must not become a shortcut: UseKeyAsInOtherLayout presses the button.
bool IsForButton(const QKeyEvent& Key);
