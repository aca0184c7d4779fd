#pragma once

class QKeyEvent;

// Shortcuts have Latin letters, menus and buttons Cyrillic ones, and the pharmacist switches between the
// layouts all day. A key that has set nothing off as it came is tried as what it is in the other layout. True
// when that has used it up.
bool UseKeyAsInOtherLayout(const QKeyEvent& Key);
