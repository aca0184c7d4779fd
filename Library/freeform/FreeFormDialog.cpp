#include "Library/freeform/FreeFormDialog.h"

#include "Library/Controls/DVEdit.h"
#include "Library/Controls/DVObjectControls.h"

TFreeFormDialog::TFreeFormDialog(TFreeFormObject& Object, QWidget* Owner, bool ReadOnly)
    : TForm(Object.DialogFormCaption(), Owner), FObject(Object), FCopy(Object.New())
{
    FCopy->CopyFrom(Object);
    TLayoutRows Rows;
    for (const TDialogControl& Described : FCopy->GetDialogControls())
        Rows.push_back(MakeRow(Described, ReadOnly));
    TLayoutRow Buttons;
    for (const TDialogAction& Described : FCopy->GetDialogActions()) {
        TAction* Action = MakeAction(Described.Name, Described.Caption, Described.Shortcut,
                                     [this, Run = Described.Handler] {
                                         Run();
                                         RefreshBoundControls(*this);
                                     });
        if (*Described.Caption)
            Buttons.push_back(Action);
    }
    Rows.push_back(Buttons);
    Rows.push_back({acConfirm, acCancel});
    BindControls(*this, FCopy.get());
    Lay(Rows);
}

TLayoutRow TFreeFormDialog::MakeRow(const TDialogControl& Described, bool ReadOnly)
{
    QWidget* Control =
        TakeControl(Described.Property.toLatin1(), MakeControl(Described, ReadOnly || Described.IsReadOnly));
    if (!Described.IsEnabled)
        Control->setEnabled(false);
    if (qobject_cast<QCheckBox*>(Control))
        return {Control};
    return {Described.Caption, Control};
}

QWidget* TFreeFormDialog::MakeControl(const TDialogControl& Described, bool ReadOnly)
{
    if (Described.IsLabel)
        return new TDVObjectLabel(Described.Property, Described.Format);
    const auto Choice = [ReadOnly](QWidget* Control) {
        Control->setEnabled(!ReadOnly);
        return Control;
    };
    if (Described.IsChoice)
        return Choice(new TDVObjectComboBox(Described.Property, Described.Items));
    switch (FCopy->property(Described.Property.toLatin1()).typeId()) {
    case QMetaType::Bool:
        return Choice(new TDVObjectCheckBox(Described.Caption, Described.Property));
    case QMetaType::QDate:
    case QMetaType::QDateTime: {
        auto* Picker = new TDVObjectDateTimePicker(Described.Property);
        Picker->LooksAhead = Described.LooksAhead;
        return Choice(Picker);
    }
    default:
        break;
    }
    auto* Edit = new TDVObjectEdit(Described.Property, Described.Format);
    Edit->setReadOnly(ReadOnly);
    if (Described.MaxLength > 0)
        Edit->setMaxLength(Described.MaxLength);
    if (Described.IsPassword)
        Edit->setEchoMode(QLineEdit::Password);
    return Edit;
}

void TFreeFormDialog::acConfirmExecute()
{
    try {
        FCopy->Validate();
    } catch (const EInvalidProperty& Error) {
        FocusDataProperty(*this, Error.Property);
        throw;
    }
    FObject.CopyFrom(*FCopy);
    CloseWith(mrOk);
}
