#pragma once

#include "Library/messages/InputForm.h"
#include "Library/messages/MessageForm.h"

#include <QHash>
#include <QIcon>

enum TMsgDlgBtn {
    mbYes = 1,
    mbNo = 2,
    mbOK = 4,
    mbCancel = 8,
    mbAbort = 16,
    mbRetry = 32,
    mbIgnore = 64,
    mbAll = 128,
    mbNoToAll = 256,
    mbYesToAll = 512,
    mbHelp = 1024
};
Q_DECLARE_FLAGS(TMsgDlgButtons, TMsgDlgBtn)
Q_DECLARE_OPERATORS_FOR_FLAGS(TMsgDlgButtons)

// Makes the message and input boxes. What they say on their buttons and in their titles, the pictures on the
// buttons and the font stand here, to be set once.
class TMessageController {
public:
    TMessageController() { SetBGCaptions(true); }

    QHash<TMsgDlgBtn, QString> ButtonCaptions;
    QHash<TMsgDlgBtn, QIcon> ButtonGlyphs; // none at first
    QHash<TMsgDlgType, QString> DialogCaptions;
    QString InputQueryConfirmBtnCaption;
    QString InputQueryCancelBtnCaption;
    std::optional<QFont> ComponentsFont; // the program's own when not set
    std::function<void()> OnHelp;        // the Help button; disabled without it

    void SetBGCaptions(bool Bulgarian); // all captions, in Bulgarian or English

    // The modal result of the button pressed; mrCancel when the user closed the box.
    int MessageDlg(const QString& Text, TMsgDlgType Type, TMsgDlgButtons Buttons) const;
    int ErrorDlg(const QString& Text, TMsgDlgButtons Buttons) const;
    int WarningDlg(const QString& Text, TMsgDlgButtons Buttons) const;
    int InformationDlg(const QString& Text, TMsgDlgButtons Buttons) const;
    std::unique_ptr<TOrvelMessageForm> CreateMessageForm(const QString& Text, TMsgDlgType Type,
                                                         TMsgDlgButtons Buttons) const;

    // True when the user confirmed; otherwise Value stays as it was. What stands between two copy markers in
    // the prompt is copied by a double click.
    bool InputQuery(const QString& Caption, const QString& Prompt, TMsgDlgType Icon, QString& Value,
                    QChar CopyMarker = {}, bool Masked = false) const;
    std::unique_ptr<TInputForm> CreateInputForm(const QString& Caption, const QString& Prompt,
                                                TMsgDlgType Icon, const QString& Value,
                                                QChar CopyMarker = {}) const;
};
