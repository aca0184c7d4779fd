#include "Src/core/Messages.h"

#include "Platform/forms/Guard.h"
#include "Platform/values/Errors.h"

std::function<void(QLineEdit& Edit)> ReadScannedCodes;

TMessageController& MessageController()
{
    static TMessageController Instance;
    return Instance;
}

void InstallMessages()
{
    ShowFailure = [](const EError& Error) { ShowError(Error.Message()); };
}

int ShowError(const QString& Message)
{
    return AppMessageDlg(Message, mtError, mbOK);
}

int ShowInfo(const QString& Message)
{
    return AppMessageDlg(Message, mtInformation, mbOK);
}

int ShowWarning(const QString& Message, TMsgDlgButtons Buttons)
{
    return AppMessageDlg(Message, mtWarning, Buttons);
}

bool Confirm(const QString& Message, TMsgDlgType Type)
{
    return AppMessageDlg(Message, Type, mbYes | mbNo) == mrYes;
}

bool ConfirmWithCare(const QString& Message, TMsgDlgType Type)
{
    const auto Box = MessageController().CreateMessageForm(Message, Type, mbYes | mbNo);
    Box->FirstFocus = "No";
    return Box->ShowModal() == mrYes;
}

bool ConfirmStaying(const QString& Message, TMsgDlgType Type)
{
    return AppMessageDlg(Message, Type, mbYes | mbNo) != mrNo;
}

bool ConfirmOkCancel(const QString& Message)
{
    return AppMessageDlg(Message, mtConfirmation, mbOK | mbCancel) == mrOk;
}

int ConfirmYesNoCancel(const QString& Message)
{
    return AppMessageDlg(Message, mtConfirmation, mbYes | mbNo | mbCancel);
}

int ConfirmYesNoCancelWithCare(const QString& Message)
{
    const auto Box = MessageController().CreateMessageForm(Message, mtConfirmation, mbYes | mbNo | mbCancel);
    Box->FirstFocus = "Cancel";
    return Box->ShowModal();
}

int AppMessageDlg(const QString& Message, TMsgDlgType Type, TMsgDlgButtons Buttons)
{
    return MessageController().MessageDlg(Message, Type, Buttons);
}

bool ShowMessageDontShowAgain(const QString& Message, const QString& CheckCaption, bool Checked,
                              TMsgDlgType Type, TMsgDlgButtons Buttons)
{
    const auto Box = MessageController().CreateMessageForm(Message, Type, Buttons);
    const QCheckBox* Check = Box->AddCheck(CheckCaption, Checked);
    Box->ShowModal();
    return Check->isChecked();
}

bool InputQueryDlg(const QString& Caption, const QString& Prompt, QString& Value, TMsgDlgType Icon,
                   QChar CopyMarker)
{
    return MessageController().InputQuery(Caption, Prompt, Icon, Value, CopyMarker);
}

bool InputQueryWithIcon(const QString& Caption, const QString& Prompt, QString& Value, TMsgDlgType Icon,
                        bool Masked)
{
    const auto Form = MessageController().CreateInputForm(Caption, Prompt, Icon, Value);
    if (ReadScannedCodes)
        ReadScannedCodes(*Form->edValue);
    return Form->Ask(Value, Masked);
}
