#pragma once

class QWidget;
class TSettings;

// What the user has set in a control, stored under the control's name: the value of an entry, the parts of a
// splitter, or whatever an IKeptControl remembers.
void StoreControl(const QWidget& Control, TSettings& R);
void RestoreControl(QWidget& Control, const TSettings& R);
