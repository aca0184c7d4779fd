#pragma once

#include "Src/shared-ui/forms/TVNForm.h"

// The ways to the maker's support.
class TSupportCenterForm : public TTVNForm {
    Q_OBJECT
    ACTION(acRemoteSupport, "&Отдалечена поддръжка", "F1");
    ACTION(acOnlineSupportCenter, "&Център за онлайн поддръжка", "F2");
    ACTION(acRemoteSupport2, "Отдалечена поддръжка &2", "");
    ACTION(acClose, "&Затвори", "Esc");

public:
    TSupportCenterForm();

private:
    void acRemoteSupportExecute();
    void acRemoteSupport2Execute();
    void acOnlineSupportCenterExecute();
    void acCloseExecute() { CloseWith(mrCancel); }
};
