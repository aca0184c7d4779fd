#pragma once

#include "Library/Controls/DVEdit.h"
#include "Src/shared-ui/forms/TVNForm.h"

// Changes the text of one named setting, whichever it is. Passwords have their place in the general settings.
class TEnvVarForm : public TTVNForm {
    Q_OBJECT
    CONTROL(QLineEdit, edName);
    CONTROL(QLineEdit, edValue);
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TEnvVarForm(const QString& Name, const QString& Value);

    QString Value() const { return edValue->text(); }

private:
    void acConfirmExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }
};

// Lets the user choose a setting and change it; true when he did.
bool EditNamedSetting();
