#pragma once

#include <QWidget>

// Types the text into the control that has the focus within this one, letter by letter, in any alphabet.
void TypeText(QWidget* Control, const QString& Text);

// Tabs into the control and types, as a user does: whether that takes the place of what stands there is the
// control's affair.
void EnterText(QWidget* Control, const QString& Text);

// A code and its Enter as a scanner sends them to the window: to whoever has the focus there, and in a
// scanner's time however busy the machine is.
void ScanAt(const QWidget& Window, const QString& Code);
