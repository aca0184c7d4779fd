#pragma once

#include <QString>

// Messages in large letters that stay in front of everything, for what must not be overlooked. Picture is the
// background, 1 to 6 or 0 for none. Enter confirms, Esc doesn't.
int ShowCustomMessage(const QString& Message, int Picture = 0);     // red; mrOk or mrCancel
bool ShowCustomMessageOK(const QString& Message, int Picture = 0);  // plain
void ShowCustomSuccess(const QString& Message, int Picture = 0);    // green
bool CustomConfirm(const QString& Message, int Picture = 0);        // "Да" and "Не"
bool CustomWarningConfirm(const QString& Message, int Picture = 0); // the same in red; "Не" has the focus
