#pragma once

#include <QKeyEvent>

class QWidget;

constexpr int ScannerPauseMs = 60; // no scanner waits longer between two keys

// Gives the windows all that has been typed and clicked until now: what comes later is for the next window.
void DeliverInput();

// Enter leads from field to field, past the buttons between them, and from the last one to the button that
// confirms. Called when the focus has moved on from this field.
void PassButtons(QWidget& Field);

// Whether a held key repeats this press. The toolkit doesn't always know it on X11.
bool IsRepeated(const QKeyEvent& Press);

// Either of the two Enter keys, whatever is held with it.
inline bool IsEnter(const QKeyEvent& Key)
{
    return Key.key() == Qt::Key_Return || Key.key() == Qt::Key_Enter;
}

inline bool IsPlainEnter(const QKeyEvent& Key)
{
    return IsEnter(Key) && !(Key.modifiers() & ~Qt::KeypadModifier);
}
