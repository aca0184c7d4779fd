#include "Library/messages/MessageController.h"

namespace {

struct TButton {
    TMsgDlgBtn Kind;
    const char* Name;
    int Result;
    const char* Bulgarian;
    const char* English;
};

// A box shows its buttons in this order.
constexpr TButton Buttons[] = {
    {mbYes, "Yes", mrYes, "&Дa", "&Yes"},
    {mbNo, "No", mrNo, "&Не", "&No"},
    {mbOK, "OK", mrOk, "OK", "OK"},
    {mbCancel, "Cancel", mrCancel, "&Отказ", "Cancel"},
    {mbAbort, "Abort", mrAbort, "От&каз", "&Abort"},
    {mbRetry, "Retry", mrRetry, "О&тново", "&Retry"},
    {mbIgnore, "Ignore", mrIgnore, "&Игнорирай", "&Ignore"},
    {mbAll, "All", mrAll, "&Всички", "&All"},
    {mbNoToAll, "NoToAll", mrNoToAll, "Н&е за всички", "N&o to All"},
    {mbYesToAll, "YesToAll", mrYesToAll, "Д&а за всички", "Yes to &All"},
    {mbHelp, "Help", mrNone, "&Помощ", "&Help"},
};

} // namespace

void TMessageController::SetBGCaptions(bool Bulgarian)
{
    for (const TButton& Button : Buttons)
        ButtonCaptions[Button.Kind] = Bulgarian ? Button.Bulgarian : Button.English;
    DialogCaptions = {{mtWarning, Bulgarian ? "Предупреждение" : "Warning"},
                      {mtError, Bulgarian ? "Грешка" : "Error"},
                      {mtInformation, Bulgarian ? "Информация" : "Information"},
                      {mtConfirmation, Bulgarian ? "Потвърждение" : "Confirm"}};
    InputQueryConfirmBtnCaption = Bulgarian ? "&Потвърди" : "&OK";
    InputQueryCancelBtnCaption = Bulgarian ? "&Откажи" : "&Cancel";
}

std::unique_ptr<TOrvelMessageForm>
TMessageController::CreateMessageForm(const QString& Text, TMsgDlgType Type, TMsgDlgButtons Kinds) const
{
    auto Form = std::make_unique<TOrvelMessageForm>(DialogCaptions.value(Type), Text, Type);
    if (ComponentsFont)
        Form->setFont(*ComponentsFont);
    for (const TButton& Button : Buttons) {
        if (!Kinds.testFlag(Button.Kind))
            continue;
        QPushButton* Shown = Form->AddButton(Button.Name, ButtonCaptions[Button.Kind], Button.Result);
        Shown->setIcon(ButtonGlyphs.value(Button.Kind));
        if (Button.Kind == mbHelp) {
            Shown->setEnabled(bool(OnHelp));
            QObject::connect(Shown, &QPushButton::clicked, Form.get(), OnHelp);
        }
    }
    return Form;
}

int TMessageController::MessageDlg(const QString& Text, TMsgDlgType Type, TMsgDlgButtons Buttons) const
{
    return CreateMessageForm(Text, Type, Buttons)->ShowModal();
}

int TMessageController::ErrorDlg(const QString& Text, TMsgDlgButtons Buttons) const
{
    return MessageDlg(Text, mtError, Buttons);
}

int TMessageController::WarningDlg(const QString& Text, TMsgDlgButtons Buttons) const
{
    return MessageDlg(Text, mtWarning, Buttons);
}

int TMessageController::InformationDlg(const QString& Text, TMsgDlgButtons Buttons) const
{
    return MessageDlg(Text, mtInformation, Buttons);
}

std::unique_ptr<TInputForm> TMessageController::CreateInputForm(const QString& Caption, const QString& Prompt,
                                                                TMsgDlgType Icon, const QString& Value,
                                                                QChar CopyMarker) const
{
    auto Form = std::make_unique<TInputForm>(Caption, Prompt, Icon, Value, CopyMarker);
    if (ComponentsFont)
        Form->setFont(*ComponentsFont);
    Form->acConfirm->setText(InputQueryConfirmBtnCaption);
    Form->acCancel->setText(InputQueryCancelBtnCaption);
    return Form;
}

bool TMessageController::InputQuery(const QString& Caption, const QString& Prompt, TMsgDlgType Icon,
                                    QString& Value, QChar CopyMarker, bool Masked) const
{
    return CreateInputForm(Caption, Prompt, Icon, Value, CopyMarker)->Ask(Value, Masked);
}
