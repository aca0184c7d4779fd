#include "Src/shared-ui/login/LoginForm.h"

#include "Platform/forms/EnterKey.h"
#include "Platform/forms/Guard.h"

TLoginForm::TLoginForm(QWidget* Owner) : TTVNForm("Влез като : ", Owner)
{
    Edit(FLogin);
    edPassword->setEchoMode(QLineEdit::Password);
    edPassword->EnterAsTab = false;
    Lay({
        {"&Име : ", cbUser},
        {"Па&рола : ", edPassword},
        {acConfirm, acCancel},
    });
    edPassword->setFocus();
}

bool TLoginForm::Execute(const QStringList& CommandLine)
{
    if (FLogin.Read(CommandLine)) {
        if (CheckPassword())
            return true;
        FLogin.SetLoginPassword({});
        RefreshBoundControls(*this);
    }
    return ShowModal() == mrOk;
}

bool TLoginForm::CheckPassword()
{
    return Guarded([this] { FLogin.CheckPassword(); },
                   [this] {
                       edPassword->setFocus();
                       edPassword->selectAll();
                   });
}

void TLoginForm::keyPressEvent(QKeyEvent* Event)
{
    if (IsPlainEnter(*Event) && edPassword->hasFocus())
        acConfirm->Execute();
    else
        TTVNForm::keyPressEvent(Event);
}

void TLoginForm::acConfirmExecute()
{
    if (CheckPassword())
        CloseWith(mrOk);
}
