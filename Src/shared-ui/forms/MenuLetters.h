#pragma once

class QMenu;

// Each line of the menu gets a letter that chooses it while the menu is open: the first of a word, where
// another line doesn't have that.
void GiveLettersTo(QMenu& Menu);
