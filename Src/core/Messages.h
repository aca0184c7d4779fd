#pragma once

#include "Library/messages/MessageController.h"
#include "Platform/values/Format.h"

// How the program talks to its user. Every subsystem tells and asks through these.
//
//     if (!ConfirmWithCare("Желаете ли да изтриете групата?"))
//         return;

int ShowError(const QString& Message);
int ShowInfo(const QString& Message);
int ShowWarning(const QString& Message, TMsgDlgButtons Buttons = mbOK); // the modal result
inline int ShowErrorFmt(const QString& Pattern, const QVariantList& Values)
{
    return ShowError(Format(Pattern, Values));
}

bool Confirm(const QString& Message, TMsgDlgType Type = mtConfirmation); // only "Да" confirms, Esc doesn't
// "Не" has the focus: for deleting what is stored, and for all else that an Enter alone mustn't start, such
// as that of a scan.
bool ConfirmWithCare(const QString& Message, TMsgDlgType Type = mtWarning);
// Asks whether to stay and correct something: Esc stays.
bool ConfirmStaying(const QString& Message, TMsgDlgType Type = mtConfirmation);
bool ConfirmOkCancel(const QString& Message);
int ConfirmYesNoCancel(const QString& Message);         // mrYes, mrNo or mrCancel
int ConfirmYesNoCancelWithCare(const QString& Message); // "Отказ" has the focus

// The message box itself, for other kinds and buttons.
int AppMessageDlg(const QString& Message, TMsgDlgType Type, TMsgDlgButtons Buttons);

// The box with a check box below the text; returns the state of the box, which the caller keeps.
bool ShowMessageDontShowAgain(const QString& Message, const QString& CheckCaption, bool Checked,
                              TMsgDlgType Type = mtWarning, TMsgDlgButtons Buttons = mbOK);

// Asks for a line of text; false, and Value as it was, when the user gave up. A double click copies what
// stands between two copy markers in the prompt.
bool InputQueryDlg(const QString& Caption, const QString& Prompt, QString& Value, TMsgDlgType Icon = mtCustom,
                   QChar CopyMarker = {});

// Asks for a code that may come from a barcode scanner, else as InputQueryDlg does.
bool InputQueryWithIcon(const QString& Caption, const QString& Prompt, QString& Value,
                        TMsgDlgType Icon = mtConfirmation, bool Masked = false);

// Lets an edit take scanned codes; the verification of medicines sets it.
extern std::function<void(QLineEdit& Edit)> ReadScannedCodes;

// Captions, pictures and font of all these boxes.
TMessageController& MessageController();

// From now on failures are shown in the error box.
void InstallMessages();
