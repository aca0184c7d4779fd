#pragma once

#include "Src/shared-ui/forms/TVNForm.h"

#include <QPlainTextEdit>

// What has changed in the program, as the file tells that came with it.
class TWhatsNewForm : public TTVNForm {
    Q_OBJECT
    CONTROL(QPlainTextEdit, memWhatsNew);
    ACTION(acClose, "&Затвори", "Esc");

public:
    explicit TWhatsNewForm(const QString& FileName); // raises without that file

private:
    void acCloseExecute() { CloseWith(mrCancel); }
};
