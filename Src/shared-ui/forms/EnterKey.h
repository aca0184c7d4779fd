#pragma once

#include <QKeyEvent>

// Either of the two Enter keys, alone.
inline bool IsPlainEnter(const QKeyEvent& Key)
{
    return (Key.key() == Qt::Key_Return || Key.key() == Qt::Key_Enter) &&
           !(Key.modifiers() & ~Qt::KeypadModifier);
}
