#pragma once

#include "Platform/forms/Form.h"

class TDVOptions;
class TDVOptionsDialog;

// The window in which the user changes the settings. A descendant adds its controls above the two buttons.
class TDVOptionsDialogForm : public TForm {
    Q_OBJECT

public:
    explicit TDVOptionsDialogForm(TDVOptionsDialog& Dialog, QWidget* Owner = nullptr);

    TDVOptionsDialog& GetOptionsDialog() const { return FDialog; }

protected:
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

private:
    void acConfirmExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }

    TDVOptionsDialog& FDialog;
};

// Shows the settings object in a window and, when the user confirms, takes over what he has set. The
// program's dialog makes a form of its own, fills it in OptionsChanged or InitForm and reads it back in
// ApplyForm.
class TDVOptionsDialog {
public:
    virtual ~TDVOptionsDialog() = default;

    void SetOptions(TDVOptions& Options);
    TDVOptions& Options() const { return *FOptions; }
    TDVOptionsDialogForm* Form() const { return FForm; } // while the dialog runs

    bool Execute();

protected:
    virtual TDVOptionsDialogForm* MakeForm() { return new TDVOptionsDialogForm(*this); }
    virtual void OptionsChanged() {}
    virtual void InitForm() {}
    virtual void ApplyForm() {}

private:
    TDVOptions* FOptions = nullptr;
    TDVOptionsDialogForm* FForm = nullptr;
};
