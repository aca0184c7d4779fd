#pragma once

#include "Src/shared-ui/forms/TVNForm.h"

#include <QPlainTextEdit>

// How the fund has processed a report that was sent to it, in a font that the user chooses and keeps.
class TNhifServicesFileStatusDialogForm : public TTVNForm {
    Q_OBJECT
    CONTROL(QPlainTextEdit, memStatus);
    ACTION(acPrint, "&Печат", "Ctrl+P");
    ACTION(acFont, "&Шрифт", "");
    ACTION(acConfirm, "По&твърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TNhifServicesFileStatusDialogForm(const QString& StatusText, QWidget* Owner = nullptr);

protected:
    void keyPressEvent(QKeyEvent* Event) override; // Enter closes it, too, as there is nothing to type

private:
    void acPrintExecute();
    void acFontExecute();
    void acConfirmExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }
};
