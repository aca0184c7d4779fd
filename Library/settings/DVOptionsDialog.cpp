#include "Library/settings/DVOptionsDialog.h"

#include <memory>

TDVOptionsDialogForm::TDVOptionsDialogForm(TDVOptionsDialog& Dialog, QWidget* Owner)
    : TForm("Options", Owner), FDialog(Dialog)
{
    Lay({{acConfirm, acCancel}});
}

void TDVOptionsDialog::SetOptions(TDVOptions& Options)
{
    FOptions = &Options;
    OptionsChanged();
}

bool TDVOptionsDialog::Execute()
{
    const std::unique_ptr<TDVOptionsDialogForm> Form(MakeForm());
    FForm = Form.get();
    const auto Forget = qScopeGuard([this] { FForm = nullptr; });
    InitForm();
    const bool Confirmed = Form->ShowModal() == mrOk;
    if (Confirmed)
        ApplyForm();
    return Confirmed;
}
