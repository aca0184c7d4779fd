#pragma once

#include "Library/messages/MessageController.h"

// Message boxes that need nothing of the program around them. Esc answers like Cancel, else No, else OK.
int MessageDlgBg(const QString& Text, TMsgDlgType Type, TMsgDlgButtons Buttons);
int ErrorDlgBg(const QString& Text, TMsgDlgButtons Buttons = mbOK);

// The box has a check box below its text; Checked is its
// state before and after. Title and buttons follow the type.
int MessageDlgCheck(const QString& Text, const QString& CheckCaption, bool& Checked, TMsgDlgType Type,
                    TMsgDlgButtons Buttons);

// A question that the user may answer for good. The caller keeps the answer as long as it shall hold; with
// -1, as at first, he is asked.
constexpr int NotRemembered = -1;
int MessageDlgDontShowAgain(const QString& Text, int& RememberedAnswer, TMsgDlgButtons Buttons = mbOK);

// Moves the focus as the Tab key does.
void SendTabKey(QWidget& Form);
