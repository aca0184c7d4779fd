#pragma once

#include "Library/messages/MessageText.h"
#include "Platform/forms/Form.h"

#include <QBoxLayout>
#include <QCheckBox>
#include <QPushButton>

// The window of a message: picture, text, perhaps a check box, and a row of equal buttons. The first button
// has the focus, the underlined or else the first letter of a button presses it, Ctrl+C copies the text. It
// closes with the result of its button; Esc gives mrCancel unless the box says otherwise.
class TOrvelMessageForm : public TForm {
    Q_OBJECT

public:
    TOrvelMessageForm(const QString& Caption, const QString& Text, TMsgDlgType Type);

    // A button with the result mrNone leaves the window open.
    QPushButton* AddButton(const QString& Name, const QString& Caption, int Result);
    QCheckBox* AddCheck(const QString& Caption, bool Checked);

    int EscResult = mrCancel;
    QString FirstFocus; // the name of the button that Enter presses; empty: the first
    TMessageText* const Message;

protected:
    bool KeyPreview(QKeyEvent& Key) override;
    void showEvent(QShowEvent* Event) override;
    void reject() override { CloseWith(EscResult); }

private:
    QVBoxLayout* FRows;
    QHBoxLayout* FButtonRow;
    QList<QPushButton*> FButtons;
};
