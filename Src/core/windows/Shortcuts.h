#pragma once

#include <QKeySequence>

#include <functional>

class TForm;

// The quick-access window opens from every document by the same key.
QKeySequence GetShortcutsShortCut();
void AddShortcutsAction(TForm& Form);

// True when the user chose something there; nobody logged in, no window.
bool ShowShortcutsForm();

// The window itself; until it is there, the action is disabled.
extern std::function<bool()> ExecuteShortcutsForm;
