#include "Library/dialogs/DVDialog.h"

#include "Platform/forms/EnterKey.h"

#include <QKeyEvent>
#include <QPushButton>
#include <QScopeGuard>

TDVDialogFrm::TDVDialogFrm(TDVDialog& Dialog) : TForm(Dialog.Caption), FDialog(Dialog) {}

void TDVDialogFrm::Lay(TLayoutRows Rows)
{
    Rows.push_back({acConfirm, acCancel});
    TForm::Lay(Rows);
}

bool TDVDialogFrm::CloseQuery(int& Result)
{
    if (Result == mrOk)
        FDialog.CheckForm();
    return true;
}

void TDVDialogFrm::keyPressEvent(QKeyEvent* Event)
{
    // Enter goes from field to field, and behind the last one it confirms.
    const bool IsInField = !qobject_cast<QPushButton*>(focusWidget());
    if (IsPlainEnter(*Event) && IsInField) {
        QWidget& Field = *focusWidget();
        focusNextChild();
        PassButtons(Field);
        if (focusWidget() != ButtonOf(*acConfirm))
            return;
    }
    if (IsEnter(*Event) && IsInField)
        return acConfirm->Execute();
    TForm::keyPressEvent(Event);
}

bool TDVDialog::Execute()
{
    const auto Free = qScopeGuard([this] { FForm.reset(); });
    FForm = CreateForm();
    FForm->setWindowTitle(Caption);
    FForm->adjustSize();
    FForm->resize(DlgWidth > 0 ? DlgWidth : FForm->width(), DlgHeight > 0 ? DlgHeight : FForm->height());
    InitForm();
    const bool Confirmed = SilentMode ? ExecuteSilent(*FForm) : FForm->ShowModal() == mrOk;
    if (Confirmed)
        ApplyForm();
    return Confirmed;
}

std::unique_ptr<TDVDialogFrm> TDVDialog::CreateForm()
{
    auto Form = std::make_unique<TDVDialogFrm>(*this);
    for (TDVCustomParam* Param : FParams)
        if (Param->Visible)
            Param->MakeControl(*Form);
    Form->Lay(Rows());
    return Form;
}

TLayoutRows TDVDialog::Rows() const
{
    TLayoutRows Result;
    for (const TDVCustomParam* Param : FParams)
        if (Param->Visible)
            Result.push_back(Param->Row());
    return Result;
}

void TDVDialog::InitForm()
{
    for (TDVCustomParam* Param : FParams)
        if (Param->Control())
            Param->FControl.Show(Param->Stored());
}

void TDVDialog::ApplyForm()
{
    for (TDVCustomParam* Param : FParams)
        if (Param->Control())
            Param->Store(Param->FControl.Read());
}
