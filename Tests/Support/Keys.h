#pragma once

#include <QWidget>

// Types a text letter by letter, in any alphabet, into this control or the part of it that has the focus.
void TypeText(QWidget* Control, const QString& Text);

// Moves to the control by Tab and types. Whether the text replaces the present one is up to the control.
void EnterText(QWidget* Control, const QString& Text);

// Sends a code and Enter to the window as quickly as a scanner does, even on a busy computer. Whatever
// control has the focus gets them.
void ScanAt(const QWidget& Window, const QString& Code);
