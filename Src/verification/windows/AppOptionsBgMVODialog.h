#pragma once

#include "Platform/forms/Form.h"
#include "Src/settings/SecretEdit.h"
#include "Src/verification/windows/PackStatus.h"

// How this workstation is known to the verification system, and whether it asks at each scan.
class TAppOptionsBgMVODialog : public TForm {
    Q_OBJECT
    CONTROL(QLineEdit, edClientID);
    CONTROL(TSecretEdit, edClientSecret);
    CONTROL(QCheckBox, cbEMVSUseRealtimeCheck, "Използвай комуникация в &реално време");
    CONTROL(TPackMessage, lblInTheClear);
    ACTION(acOk, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TAppOptionsBgMVODialog(bool Restricted);

private:
    void acOkExecute();
    void acCancelExecute() { CloseWith(mrCancel); }
};
