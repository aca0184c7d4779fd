#pragma once

#include "Library/freeform/FreeFormObject.h"
#include "Platform/forms/Form.h"

// The dialog of a free-form object, made from its description. Each control is named after its property.
class TFreeFormDialog : public TForm {
    Q_OBJECT
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TFreeFormDialog(TFreeFormObject& Object, QWidget* Owner = nullptr, bool ReadOnly = false);

private:
    void acConfirmExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    TLayoutRow MakeRow(const TDialogControl& Described, bool ReadOnly);
    QWidget* MakeControl(const TDialogControl& Described, bool ReadOnly);

    TFreeFormObject& FObject;
    std::unique_ptr<TFreeFormObject> FCopy;
};
