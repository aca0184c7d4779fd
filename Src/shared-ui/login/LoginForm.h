#pragma once

#include "Library/Controls/DVEdit.h"
#include "Library/Controls/DVObjectControls.h"
#include "Src/core/users/Login.h"
#include "Src/shared-ui/forms/TVNForm.h"

// Asks who wants to work, or who allows what the current user may not:
//
//     TLoginForm Login;
//     if (Login.Execute() && UserHasRight(Login.UserID(), raWork)) ...
//
// At its start the program hands over its command line.
// A name and a password there log in without the window.
class TLoginForm : public TTVNForm {
    Q_OBJECT
    TLogin FLogin;
    CONTROL(TDVObjectComboBox, cbUser, "UserID", FLogin.Users());
    CONTROL(TDVObjectEdit, edPassword, "LoginPassword");
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TLoginForm(QWidget* Owner = nullptr);

    bool Execute(const QStringList& CommandLine = {}); // true when somebody is logged in
    int UserID() const { return FLogin.UserID(); }
    int GroupID() const { return FLogin.GroupID(); }

protected:
    void keyPressEvent(QKeyEvent* Event) override;

private:
    bool CheckPassword(); // tells the user what is wrong
    void acConfirmExecute();
    void acCancelExecute() { CloseWith(mrCancel); }
};
