#pragma once

#include <QString>

class QKeyEvent;

// The keyboard as its keys lie, whatever they type in the layout of the moment. A barcode scanner presses
// keys and believes that they are those of a US keyboard.

// What the key gives on a US keyboard, with Shift as it is held and regardless of Caps Lock. Null for a key
// that gives no character there, and for an event that doesn't tell its key.
QChar USCharacter(const QKeyEvent& Key);

enum class TKeyboardLayout { US, BDS, Phonetic };
TKeyboardLayout ActiveKeyboardLayout();

bool IsKeyboardLayoutInstalled(TKeyboardLayout Layout);

// What the keys that have typed the text give in another layout.
QString Retype(QString Text, TKeyboardLayout From, TKeyboardLayout To);

// Does nothing when no such layout is installed.
void ActivateKeyboardLayout(TKeyboardLayout Layout);
