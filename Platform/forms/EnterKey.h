#pragma once

#include <QKeyEvent>

constexpr int ScannerPauseMs = 60; // no scanner waits longer between two keys

// Either of the two Enter keys, whatever is held with it.
inline bool IsEnter(const QKeyEvent& Key)
{
    return Key.key() == Qt::Key_Return || Key.key() == Qt::Key_Enter;
}

inline bool IsPlainEnter(const QKeyEvent& Key)
{
    return IsEnter(Key) && !(Key.modifiers() & ~Qt::KeypadModifier);
}
