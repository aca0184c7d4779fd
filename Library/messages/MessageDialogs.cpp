#include "Library/messages/MessageDialogs.h"

#include <QApplication>
#include <QKeyEvent>

namespace {

std::unique_ptr<TOrvelMessageForm> CreateBox(const QString& Text, TMsgDlgType Type, TMsgDlgButtons Buttons)
{
    TMessageController Boxes;
    Boxes.ButtonCaptions[mbIgnore] = "&Игнориране";
    Boxes.ButtonCaptions[mbNoToAll] = "Н&е за вс.";
    Boxes.ButtonCaptions[mbYesToAll] = "Д&а за вс.";
    Boxes.DialogCaptions[mtCustom] = QApplication::applicationDisplayName();
    auto Box = Boxes.CreateMessageForm(Text, Type, Buttons);
    Box->EscResult = Buttons & mbCancel ? mrCancel : Buttons & mbNo ? mrNo : Buttons & mbOK ? mrOk : mrCancel;
    return Box;
}

} // namespace

int MessageDlgBg(const QString& Text, TMsgDlgType Type, TMsgDlgButtons Buttons)
{
    return CreateBox(Text, Type, Buttons)->ShowModal();
}

int ErrorDlgBg(const QString& Text, TMsgDlgButtons Buttons)
{
    return MessageDlgBg(Text, mtError, Buttons);
}

int MessageDlgCheck(const QString& Text, const QString& CheckCaption, bool& Checked, TMsgDlgType Type,
                    TMsgDlgButtons Buttons)
{
    const auto Box = CreateBox(Text, Type, Buttons);
    const QCheckBox* Check = Box->AddCheck(CheckCaption, Checked);
    const int Result = Box->ShowModal();
    Checked = Check->isChecked();
    return Result;
}

int MessageDlgDontShowAgain(const QString& Text, int& RememberedAnswer, TMsgDlgButtons Buttons)
{
    if (RememberedAnswer != NotRemembered)
        return RememberedAnswer;
    bool Remember = false;
    const int Result = MessageDlgCheck(Text, "Не показвай повече", Remember, mtWarning, Buttons);
    if (Remember)
        RememberedAnswer = Result;
    return Result;
}

void SendTabKey(QWidget& Form)
{
    QKeyEvent Tab(QEvent::KeyPress, Qt::Key_Tab, Qt::NoModifier);
    QWidget* Focus = Form.focusWidget();
    QApplication::sendEvent(Focus ? Focus : &Form, &Tab);
}
