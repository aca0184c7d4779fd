#pragma once

#include "Library/Controls/ValueControls.h"
#include "Library/messages/MessageText.h"

// Asks for one line of text, of 255 letters at most. A part of the prompt may stand between two copy markers:
// they aren't shown, and a double click on the prompt copies it.
class TInputForm : public TForm {
    Q_OBJECT

public:
    TInputForm(const QString& Caption, const QString& Prompt, TMsgDlgType Icon, const QString& Value,
               QChar CopyMarker = {});

    // True when the user confirmed; otherwise Value stays as it was.
    bool Ask(QString& Value, bool Masked = false);

    CONTROL(TDVText, edValue);
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

protected:
    void keyPressEvent(QKeyEvent* Event) override;
    bool eventFilter(QObject* Target, QEvent* Event) override;

private:
    void acConfirmExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }

    TMessageText* FPrompt;
    QString FCopied;
};
